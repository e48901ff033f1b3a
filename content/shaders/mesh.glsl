// A textured mesh, tinted and faded as a whole.
uniform vec4 _Color; // = 1 1 1 1
uniform float _Alpha; // = 1
vec4 shade() { return tinted(texture(_MainTex, uv)) * vec4(_Color.rgb * _Color.a, _Color.a) * _Alpha; }
