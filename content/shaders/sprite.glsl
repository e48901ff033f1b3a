// Pictures, text and light: everything that has no material. Light brightens what lies behind it and never
// darkens it.
each float _Light;
vec4 shade() {
    vec4 point = tinted(texture(_MainTex, uv));
    return vec4(point.rgb, point.a * (1.0 - _Light));
}
