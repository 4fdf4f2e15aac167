// Lays the smooth, half-sized shade over the picture.
#include "common"

#ifdef VERTEX
void main() { gl_Position = vec4(position, 1); }
#else
void main() { result = texture(_MainTex, gl_FragCoord.xy * 0.5 / vec2(textureSize(_MainTex, 0))); }
#endif
