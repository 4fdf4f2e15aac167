// The background of the sky. The material's colour is that of the clear sky overhead. The colours
// are computed per vertex, since the mesh that covers the picture has many vertices.
#include "air"

varying vec3 tint;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  vec4 far = fromClip * vec4(position.xy, 1, 1);
  vec3 d = normalize(far.xyz / far.w - eye.xyz);
  // A glow around the sun.
  float near = max(dot(d, toSun.xyz), 0.0);
  near *= near * near;
  vec3 c = mix(SkyAt(d), SunColor(), 0.24 * near * near * (1.0 - _Transition.a));
  tint = mix(c, haze.rgb, haze.a);
}
#else
void main() {
  // A little noise (dithering) hides the steps in the colour gradient.
  float noise = fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))) - 0.5;
  result = vec4(tint + noise * (1.5 / 255.0), 0);
}
#endif
