// Pictures and text: what everything without a material is drawn with.
vec4 shade() { return tinted(texture(_MainTex, uv)); }
