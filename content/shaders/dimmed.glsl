// Pictures that go dark with the world, each as far as its own value says.
each float _Darkness;
vec4 shade() {
    vec4 point = tinted(texture(_MainTex, uv));
    return vec4(point.rgb * (1.0 - _Darkness), point.a);
}
