// The sky behind everything: the colour of the air at the horizon, _Color above, and a soft sun.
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
  float height = max(d.y, 0.0) * d.y;
  vec3 c = mix(fogColor.rgb, _Color.rgb, height / (height + 0.05));
  float near = max(dot(d, toSun.xyz), 0.0);
  float wide = near * near * near * near;
  wide *= wide * wide;
  float close = wide * wide * wide * wide;
  close *= close;
  float sun = 0.25 * wide + 0.35 * close * close + smoothstep(0.9978, 0.9988, near);
  result = vec4(mix(c, vec3(1.0, 0.98, 0.88), min(sun, 1.0)), 1);
}
#endif
