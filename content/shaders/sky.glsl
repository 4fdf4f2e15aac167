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
  float height = max(d.y, 0.0);
  vec3 c = mix(fogColor.rgb, _Color.rgb, 1.0 - exp(-3.5 * height));
  float sun = max(dot(d, toSun.xyz), 0.0);
  float glow = sun * sun * sun * sun;
  glow = glow * glow;
  c += sunColor.rgb * (0.12 * glow + smoothstep(0.9975, 0.9985, sun));
  result = vec4(c, 1);
}
#endif
