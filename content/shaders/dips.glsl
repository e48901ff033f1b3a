// Somebody who swims, as far as he looks out of the water. He is round, so its edge is nearer in his middle.
each vec3 _Surface; // where his middle is in it
const vec2 BODY = vec2(0.38, 0.085); // half as wide as he is, and how far the edge comes down
vec4 shade() {
    float aside = min(distance(position.xz, _Surface.xz) / BODY.x, 1.0);
    float edge = _Surface.y - BODY.y * sqrt(1.0 - aside * aside);
    return tinted(texture(_MainTex, uv)) * smoothstep(-0.01, 0.01, position.y - edge);
}
