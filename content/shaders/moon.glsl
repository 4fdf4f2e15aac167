// The moon: a crescent with a faint glow.
#include "air"

varying vec2 point;
varying float height;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  point = position.xy * 2.0;
  height = normalize((toWorld * vec4(position, 1)).xyz - eye.xyz).y;
}
#else
void main() {
  float radius = length(point), glow = max(1.0 - radius, 0.0);
  // The crescent is a disc from which a shifted disc is cut out.
  float crescent = smoothstep(0.26, 0.235, radius) *
                   smoothstep(0.215, 0.24, length(point - vec2(0.11, 0.07)));
  float visible = _Transition.a * (1.0 - haze.a) * smoothstep(-0.07, 0.04, height);
  result = vec4(vec3(0.92, 0.95, 1.0) * (max(crescent, 0.2 * glow * glow) * visible), 0);
}
#endif
