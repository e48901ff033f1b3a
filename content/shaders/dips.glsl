// The part of a swimmer that looks out of the water. His body is round, so the water's edge is lower in
// his middle.
each vec3 _Surface; // where his middle meets the water
const vec2 BODY = vec2(0.38, 0.085); // half of his width, and how far the edge comes down
vec4 shade() {
    float aside = min(distance(position.xz, _Surface.xz) / BODY.x, 1.0);
    float edge = _Surface.y - BODY.y * sqrt(1.0 - aside * aside);
    return tinted(texture(_MainTex, uv)) * smoothstep(-0.01, 0.01, position.y - edge);
}
