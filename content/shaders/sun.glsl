// The sun: a disc with a glow. The quad is six times as wide as the disc.
#include "air"

varying vec2 point;
varying float height;
flat varying vec3 sunTint;
flat varying vec2 strength;  // x: of the glow, y: of the disc

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  point = position.xy * 2.0;
  height = normalize((toWorld * vec4(position, 1)).xyz - eye.xyz).y;
  sunTint = SunColor();
  strength = vec2(0.38 * (1.0 - _Transition.a), 1.0) * (1.0 - haze.a);
}
#else
void main() {
  float radius = length(point), glow = max(1.0 - radius, 0.0);
  // The disc fades out at the horizon.
  float disc = smoothstep(0.17, 0.155, radius) * smoothstep(-0.07, 0.02, height);
  result = vec4(sunTint * (glow * glow * glow * strength.x + disc * strength.y), 0);
}
#endif
