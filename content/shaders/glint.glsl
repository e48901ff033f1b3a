// A picture over which a glint may run, aslant from left to right: once while _GlintProgress falls from 1.47
// to 1.1, and once more while it falls from 2.64 to 2.2. At 0 there is none.
uniform float _GlintProgress; // = 0
vec4 shade() {
    vec4 point = tinted(texture(_MainTex, uv));
    float way = _GlintProgress > 2.0 ? (2.64 - _GlintProgress) / 0.44 : (1.47 - _GlintProgress) / 0.37;
    float away = abs(uv2.x + 0.2 * uv2.y - mix(-0.2, 1.4, way));
    float light = 0.45 * smoothstep(0.12, 0.06, away) + 0.35 * smoothstep(0.05, 0.02, abs(away - 0.17));
    return vec4(mix(point.rgb, vec3(point.a), light), point.a);
}
