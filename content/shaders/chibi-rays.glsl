// A ray of a chibi: a bright core in a soft, streaming glow. The colour holds the ray's number and the time,
// not a tint.
vec4 shade() {
    float across = abs(uv.x * 2.0 - 1.0);
    float core = smoothstep(0.35, 0.0, across) * 0.75;
    float glow = (1.0 - across) * (1.0 - across);
    float time = colour.g * 2.55;
    float stream = 0.65 + 0.35 * sin(uv.y * 9.0 - time * 40.0);
    vec3 tint = mix(vec3(1.0, 0.4, 0.68), vec3(0.62, 0.45, 1.0), fract(colour.r * 3.7));
    float strength = glow * stream;
    return vec4(mix(tint, vec3(1.0), core) * strength, strength * 0.8);
}
