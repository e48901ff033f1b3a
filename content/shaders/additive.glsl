// Light: it brightens what lies behind it and never darkens.
vec4 shade() { return vec4(tinted(texture(_MainTex, uv)).rgb, 0.0); }
