// Lays the half-sized shade over the picture; it is too soft to need smoothing between its pixels.
#include "common"

#ifdef VERTEX
void main() { gl_Position = vec4(position, 1); }
#else
void main() { result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy) / 2, 0); }
#endif
