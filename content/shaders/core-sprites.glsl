// A picture on the board that lights up, `_Hint` from 0 to 1, and is dyed by a mark, `_IconTex`.
// `_Shift` moves the mark's middle by x and y, turns it by z degrees and makes it w times as large.
uniform float _Hint;
uniform vec4 _UV; // = 0 0 1 1
uniform vec4 _Shift; // = 0 0 0 1
uniform sampler2D _IconTex;
vec4 shade() {
    vec4 point = tinted(texture(_MainTex, uv));
    float turn = radians(_Shift.z);
    vec2 from = (uv - _UV.xy) / (_UV.zw - _UV.xy) - 0.5 - _Shift.xy;
    vec4 mark = texture(_IconTex, mat2(cos(turn), -sin(turn), sin(turn), cos(turn)) * from / _Shift.w + 0.5);
    vec3 dyed = point.rgb * (mark.rgb + 1.0 - mark.a);
    return vec4(mix(dyed, vec3(point.a), 0.3 * _Hint), point.a);
}
