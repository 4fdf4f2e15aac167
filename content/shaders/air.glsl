// The colours of the sky, which depend on the height of the sun. By day and at night the horizon
// has the colour of the scene's fog; the colours at sunrise and sunset are defined here.
#include "common"

uniform vec4 _Transition;  // 0 0 0 0; alpha: 0 by day to 1 at night

#ifdef VERTEX
// 1 while the sun is near the horizon, and 0 by day and at night. The colours last longer after
// sunset.
float Dusk() {
  float up = toSun.y, night = _Transition.a;
  return (up > 0.0 ? 1.0 - smoothstep(0.05, 0.5, up) : 1.0 - smoothstep(0.5, 0.95, -up)) *
         (1.0 - night * night * night);
}
// The progress of the dusk, from the glow of the sunset (0) to the blue hour (1).
float DuskProgress() { return min(_Transition.a * 1.5, 1.0); }

vec3 SunColor() { return mix(vec3(1.0, 0.97, 0.86), vec3(1.0, 0.74, 0.38), Dusk()); }

// The colour of the sky in the direction d.
vec3 SkyAt(vec3 d) {
  float dusk = Dusk(), late = DuskProgress();
  vec3 above = mix(mix(skyColor.rgb, vec3(0.03, 0.05, 0.175), _Transition.a),
                   mix(vec3(0.25, 0.37, 0.70), vec3(0.09, 0.12, 0.36), late), dusk);
  // The horizon away from the sun, the horizon towards the sun, and a band above the latter.
  vec3 away = mix(vec3(0.73, 0.60, 0.73), vec3(0.24, 0.25, 0.47), late);
  vec3 near = mix(vec3(1.00, 0.67, 0.35), vec3(0.62, 0.33, 0.45), late);
  vec3 band = mix(vec3(0.94, 0.49, 0.45), vec3(0.40, 0.24, 0.46), late);

  float up = max(d.y, 0.0);
  float towards = 0.5 + 0.5 * dot(d.xz, normalize(toSun.xz + 0.0001));
  towards *= towards;
  vec3 c = mix(mix(fogColor.rgb, mix(away, near, towards), dusk), above,
               up * up / (up * up + 0.025 + 0.054 * dusk));
  float height = up * 5.0;
  return mix(c, band, dusk * towards * 0.9 * height / (1.0 + height * height * height));
}
#endif
