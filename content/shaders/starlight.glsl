// A star on the sea. Each wave mirrors another part of the turning sky, so they twinkle one after the other.
uniform mat4 _CubeLightRotation;
each vec3 _Wave;  // which way the wave looks
vec4 shade() {
    vec3 wave = normalize(_Wave + 0.4 * sin(position));
    float light = max((mat3(_CubeLightRotation) * wave).y, 0.0);
    return tinted(texture(_MainTex, uv)) * mix(0.2, 1.0, light);
}
