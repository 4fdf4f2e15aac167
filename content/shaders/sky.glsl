// The sky behind everything, with a soft sun. Its material's colour is that of the sky above.
#include "common"

varying vec3 direction;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position.xy, 1, 1);
  vec4 far = fromClip * gl_Position;
  direction = far.xyz / far.w - eye.xyz;
}
#else
void main() {
  vec3 d = normalize(direction);
  vec3 c = SkyAt(d.y);
  float near = max(dot(d, toSun.xyz), 0.0);
  float wide = near * near * near * near;
  wide *= wide * wide;
  float close = wide * wide * wide * wide;
  close *= close;
  float sun = 0.25 * wide + 0.35 * close * close + smoothstep(0.9978, 0.9988, near);
  result = vec4(mix(c, vec3(1.0, 0.98, 0.88), min(sun, 1.0)), 1);
}
#endif
