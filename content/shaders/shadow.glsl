// Somebody's shadow, flat on the ground: round below each of his feet and as wide between them, paler below
// one that is raised. Puppets lean back from the viewer.
each vec3 _Point1_Pos;
each vec3 _Point2_Pos; // (0, 0, 0) if there is one foot
each float _Radius;
vec3 below(vec3 foot) {
    float height = max(foot.y - position.y, 0.0);
    return vec3(foot.xz - 0.4 * height, height);
}
vec4 shade() {
    vec3 one = below(_Point1_Pos), other = _Point2_Pos == vec3(0.0) ? one : below(_Point2_Pos);
    vec2 way = other.xy - one.xy;
    float along = clamp(dot(position.xz - one.xy, way) / max(dot(way, way), 0.0001), 0.0, 1.0);
    vec3 nearest = mix(one, other, along);
    float inside = smoothstep(0.0, 0.02, _Radius - distance(position.xz, nearest.xy));
    return tinted(vec4(inside / (1.0 + 0.3 * nearest.z)));
}
