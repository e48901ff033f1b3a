// Paler pictures, for what lies far behind the things that one plays with.
vec4 shade() {
    vec4 point = tinted(texture(_MainTex, uv));
    return vec4(mix(point.rgb, vec3(0.62, 0.82, 0.80) * point.a, 0.14), point.a);
}
