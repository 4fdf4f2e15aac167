// Multiplies the ambient occlusion into the picture. It has half the resolution, but it is soft
// enough to be used without filtering.
#include "common"

#ifdef VERTEX
void main() { gl_Position = vec4(position, 1); }
#else
void main() { result = texelFetch(_MainTex, ivec2(gl_FragCoord.xy) / 2, 0); }
#endif
