// A disc with a glow, on a square that is six times as wide.
#include "air"

varying vec2 place;
varying float height;
flat varying vec3 shine;
flat varying vec2 seen;  // the glow and the disc

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  place = position.xy * 2.0;
  height = normalize((toWorld * vec4(position, 1)).xyz - eye.xyz).y;
  shine = SunColor();
  seen = vec2(0.38 * (1.0 - _Transition.a), 1.0) * (1.0 - haze.a);
}
#else
void main() {
  float away = length(place), glow = max(1.0 - away, 0.0);
  // What sinks melts into the haze.
  float disc = smoothstep(0.17, 0.155, away) * smoothstep(-0.07, 0.02, height);
  result = vec4(shine * (glow * glow * glow * seen.x + disc * seen.y), 0);
}
#endif
