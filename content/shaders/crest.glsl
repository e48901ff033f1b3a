// A short white line on the sea, fainter in the shallows. `uv` is the way from its middle, `uv2` its reach
// and half of its thickness, `normal` the place in the picture of the shallows.
vec4 shade() {
    float away = length(vec2(max(abs(uv.x) - uv2.x, 0.0), uv.y));
    return tinted(vec4(smoothstep(uv2.y, 0.5 * uv2.y, away))) * (1.0 - texture(_MainTex, normal.xy).a);
}
