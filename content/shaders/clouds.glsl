// Clouds: soft, slightly transparent blocks that fade into the sky near the horizon.
#include "air"

uniform float _LigtherAmount;  // 2; the daylight on the clouds, from 0 at night to 2 by day

varying vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  vec3 d = normalize((toWorld * vec4(position, 1)).xyz - eye.xyz);

  // The light comes from above, and is warm on the sides that face a low sun.
  float day = _LigtherAmount * 0.5, dusk = Dusk();
  vec3 shade = mix(vec3(0.11, 0.14, 0.27), vec3(0.92, 0.95, 1.0), day);
  shade = mix(shade, mix(vec3(0.80, 0.57, 0.66), vec3(0.25, 0.22, 0.43), DuskProgress()), dusk);
  vec3 light = mix(vec3(1.0), vec3(1.0, 0.74, 0.52), dusk);
  float lit = max(dot(normal, toSun.xyz), 0.0) + 0.35 * max(normal.y, 0.0);
  vec3 c = mix(shade, light, day * min(lit, 1.0));
  c = mix(SkyAt(d), c, 0.85 * smoothstep(0.12, 0.34, abs(d.y)));
  float alpha = 0.93 * smoothstep(0.10, 0.20, abs(d.y));
  alpha *= max(1.0 - 10.0 * haze.a, 0.0);  // invisible under water
  tint = vec4(c * alpha, alpha);
}
#else
void main() { result = tint; }
#endif
