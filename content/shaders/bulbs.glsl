// A string of bulbs along a ribbon: across it uv.x goes from 0 to 1, along it uv.y in units of the world.
const float WIDE = 0.6;   // of the ribbon
const float APART = 0.42;
vec4 shade() {
    float across = (uv.x - 0.5) * WIDE;
    float number = floor(uv.y / APART);
    vec2 from = vec2((fract(uv.y / APART) - 0.5) * APART, across + 0.07);
    float away = length(from * vec2(1.15, 1.0));
    float wire = smoothstep(0.022, 0.012, abs(across));
    float bulb = smoothstep(0.068, 0.052, away);
    float glow = pow(max(1.0 - away / 0.21, 0.0), 2.0) * 0.8;
    vec3 warm = mix(vec3(1.0, 0.82, 0.45), vec3(1.0, 0.62, 0.5), mod(number, 3.0) * 0.5);
    vec4 point = vec4(vec3(0.22, 0.13, 0.2) * wire, wire);
    point = mix(point, vec4(mix(warm, vec3(1.0), 0.65), 1.0), bulb);
    return tinted(point + vec4(warm * glow * (1.0 - bulb), 0.0));
}
