// The water round a swimmer: one ring stays, others grow and fade.
each vec3 _Surface; // where his middle meets the water
uniform vec4 _IslandsMap_ShaderTime;
float ring(float away, float radius, float width) { return smoothstep(width, 0.4 * width, abs(away - radius)); }
vec4 shade() {
    float away = distance(position.xz, _Surface.xz), grown = fract(0.6 * _IslandsMap_ShaderTime.y);
    float light = ring(away, 0.46, 0.035) + ring(away, 0.46 + 0.4 * grown, 0.03) * (1.0 - grown);
    return tinted(vec4(min(light, 1.0)));
}
