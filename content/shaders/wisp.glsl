// The glow round a will-o'-the-wisp, on a square whose sides are WIDE. It is seen in the dark as well, and
// leaves the middle to the face. It flickers; the red of its colour says since when.
uniform vec4 _IslandsMap_ShaderTime;
const float WIDE = 1.6;
vec4 shade() {
    float time = _IslandsMap_ShaderTime.y + colour.r * 40.0;
    float strength = 0.75 + 0.15 * sin(time * 2.3) + 0.1 * sin(time * 7.1);
    float near = max(1.0 - length(vec2(uv.y / WIDE, uv.x) * 2.0 - 1.0), 0.0);
    float glow = near * near * (1.0 - 0.8 * smoothstep(0.6, 0.85, near));
    return vec4(vec3(0.55, 1.0, 0.85) * glow * strength, 0.0);
}
