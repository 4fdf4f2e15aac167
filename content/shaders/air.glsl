// The colours of the sky, from the place of the sun. The scene's fog has the horizon's by day and
// at night; the evening's and the morning's are here.
#include "common"

uniform vec4 _Transition;  // 0 0 0 0; its alpha says how much it is night

#ifdef VERTEX
// 1 while the sun is near the horizon. After sunset the colours linger.
float Dusk() {
  float up = toSun.y, night = _Transition.a;
  return (up > 0.0 ? 1.0 - smoothstep(0.05, 0.5, up) : 1.0 - smoothstep(0.5, 0.95, -up)) *
         (1.0 - night * night * night);
}
// From the glow around the sunset to the blue hour.
float Late() { return min(_Transition.a * 1.5, 1.0); }

vec3 SunColor() { return mix(vec3(1.0, 0.97, 0.86), vec3(1.0, 0.74, 0.38), Dusk()); }

vec3 SkyAt(vec3 d) {
  float dusk = Dusk(), late = Late();
  vec3 above = mix(mix(skyColor.rgb, vec3(0.03, 0.05, 0.175), _Transition.a),
                   mix(vec3(0.25, 0.37, 0.70), vec3(0.09, 0.12, 0.36), late), dusk);
  // The horizon away from the sun and towards it, and a band over the latter.
  vec3 beside = mix(vec3(0.73, 0.60, 0.73), vec3(0.24, 0.25, 0.47), late);
  vec3 before = mix(vec3(1.00, 0.67, 0.35), vec3(0.62, 0.33, 0.45), late);
  vec3 band = mix(vec3(0.94, 0.49, 0.45), vec3(0.40, 0.24, 0.46), late);

  float up = max(d.y, 0.0);
  float towards = 0.5 + 0.5 * dot(d.xz, normalize(toSun.xz + 0.0001));
  towards *= towards;
  vec3 c = mix(mix(fogColor.rgb, mix(beside, before, towards), dusk), above,
               up * up / (up * up + 0.025 + 0.054 * dusk));
  float height = up * 5.0;
  return mix(c, band, dusk * towards * 0.9 * height / (1.0 + height * height * height));
}
#endif
