// Stars, which appear at night.
#include "common"

uniform vec4 _Transition;  // 0 0 0 0; alpha: 0 by day to 1 at night

varying vec4 tint;
varying float height;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  vec3 fromEye = (toWorld * vec4(position, 1)).xyz - eye.xyz;
  height = normalize(fromEye).y;
  tint = color;
}
#else
void main() {
  result = vec4(tint.rgb * (tint.a * _Transition.a * smoothstep(0.02, 0.3, height)), 0);
}
#endif
