// The light of an evening, in which everything behind it is seen: violet above, deep blue below, warm
// around lamps.
#define MULTIPLIES
uniform vec4 _Centre;  // the middle of the place, in the world
uniform vec4 _Lamp;    // right of and above the middle on the screen, and how far it shines
uniform vec4 _Tower;   // the same for the tower's light
uniform vec2 _Lit;     // how much these two shine

vec2 seen(vec3 from) { return vec2(dot(from, vec3(0.7071, 0.0, -0.7071)), dot(from, vec3(0.3536, 0.866, 0.3536))); }

float warmth(vec4 light, vec2 at) {
    float near = 1.0 - min(length((at - light.xy) * vec2(1.0, 1.35)) / max(light.z, 0.01), 1.0);
    return near * near * (3.0 - 2.0 * near);
}

vec4 shade() {
    vec2 at = seen(position - _Centre.xyz);
    vec3 light = mix(vec3(0.29, 0.36, 0.72), vec3(0.416, 0.455, 0.824), smoothstep(-4.5, -0.5, at.y));
    light = mix(light, vec3(0.78, 0.61, 0.90), smoothstep(0.5, 5.0, at.y));
    float warm = min(_Lit.x * warmth(_Lamp, at) + _Lit.y * warmth(_Tower, at), 1.0);
    return tinted(vec4(mix(light, vec3(1.0, 0.86, 0.62), warm), 1.0));
}
