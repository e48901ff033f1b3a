// A belt that runs by one cell while `_ConveyorProgress` goes from 0 to 1.
uniform float _ConveyorProgress; // = 0
vec4 shade() { return tinted(texture(_MainTex, uv - vec2(0.0, _ConveyorProgress))); }
