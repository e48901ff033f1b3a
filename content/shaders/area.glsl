// Water or sand: one surface over many cells, with one outline around it. AreaSurface explains what its
// vertices hold.
uniform vec4 _Outline;
uniform vec4 _Rim;
uniform vec4 _Shade;
uniform vec4 _Fill;
uniform vec4 _Wave;
uniform vec4 _Color; // = 1 1 1 1
uniform float _Darkness; // = 0
uniform float _Flow; // = 0
uniform float _SandFallProgress; // = 0
uniform vec4 _Core_ShaderTime;

// Lengths in halves of a cell
const float ROUND = 0.6;  // the radius of its corners
const float LAP = 0.148;  // how far cells reach into empty ones

// How deep a point lies inside the area, from its outline inwards. Where the outline rounds the corner of an
// empty cell, it runs around a point outside.
float depth() {
    bool inner = colour.g > 0.5 && colour.b > 0.5;
    if (inner) {
        vec2 from = uv - (LAP + ROUND);
        if (from.x >= 0.0 && from.y >= 0.0) return -1.0;
        return from.x >= 0.0 ? LAP - uv.y : from.y >= 0.0 ? LAP - uv.x : length(from) - ROUND;
    }
    if (colour.g > 0.5) {
        float radius = ROUND + 0.35 * _SandFallProgress;
        return min(min(uv.x, uv.y), radius - length(max(radius - uv, 0.0)));
    }
    float deep = 1.0;
    if (uv2.x > 0.5) deep = uv.x;
    if (uv2.y > 0.5) deep = uv.y;
    vec2 along = min(uv.yx - (LAP + ROUND), 0.0);
    if (colour.b > 0.5) deep = min(deep, length(vec2(uv.x + ROUND, along.x)) - ROUND);
    if (colour.a > 0.5) deep = min(deep, length(vec2(uv.y + ROUND, along.y)) - ROUND);
    return deep;
}

// Short lines that lie in rows and swing.
float waves() {
    vec2 at = position.xy * vec2(1.0, 2.1);
    float row = floor(at.y);
    float way = at.x + row * 0.37 + _Core_ShaderTime.z * _Flow;
    float height = 0.5 + 0.16 * sin(way * 9.0);
    float line = smoothstep(0.11, 0.05, abs(fract(at.y) - height));
    return line * smoothstep(0.1, 0.45, sin(way * 3.14 + row * 1.9));
}

// Where a cell fills, the water's front meets the banks in round corners.
float filled(float deep) {
    float front = (colour.r - 0.5) * 2.0;
    return min(min(deep, front), ROUND - length(max(ROUND - vec2(deep, front), 0.0)));
}

vec4 shade() {
    float deep = filled(depth());
    vec3 point = mix(_Shade.rgb, _Fill.rgb, smoothstep(0.2, 0.6, deep));
    point = mix(point, _Wave.rgb, waves() * _Wave.a * smoothstep(0.3, 0.5, deep));
    point = mix(_Rim.rgb, point, smoothstep(0.2, 0.24, deep));
    point = mix(_Outline.rgb, point, smoothstep(0.08, 0.11, deep));
    float seen = smoothstep(0.0, 0.03, deep);
    return vec4(point * _Color.rgb * (1.0 - _Darkness), 1.0) * seen * _Color.a;
}
