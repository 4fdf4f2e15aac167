// A sickle with a faint glow.
#include "air"

varying vec2 place;
varying float height;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  place = position.xy * 2.0;
  height = normalize((toWorld * vec4(position, 1)).xyz - eye.xyz).y;
}
#else
void main() {
  float away = length(place), glow = max(1.0 - away, 0.0);
  // A disc without another one.
  float sickle = smoothstep(0.26, 0.235, away) * smoothstep(0.215, 0.24, length(place - vec2(0.11, 0.07)));
  float seen = _Transition.a * (1.0 - haze.a) * smoothstep(-0.07, 0.04, height);
  result = vec4(vec3(0.92, 0.95, 1.0) * (max(sickle, 0.2 * glow * glow) * seen), 0);
}
#endif
