// Multiplies the ambient occlusion into the picture. The occlusion texture has half the picture's
// resolution, but it is blurred, so that it needs no filtering.
#include "common"

#ifdef VERTEX
void main() { gl_Position = vec4(position, 1); }
#else
void main() { result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy) / 2, 0); }
#endif
