// Lit by the sun, the surroundings and the nearest lights: nearly everything in the world.
#include "common"

uniform float _Cutoff;          // 0.5
uniform vec4 _AdditionalColor;  // 0 0 0 0

varying vec2 place;
varying vec4 tint;
varying vec3 fromEye;
#ifdef LIGHTS
varying vec3 daylight;
varying vec3 facing;
#endif

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  place = uv * textureArea.xy + textureArea.zw;
  fromEye = (toWorld * vec4(position, 1)).xyz - eye.xyz;
  vec3 n = normalize(normalToWorld * normal);
  tint = color * _Color;
#ifdef LIGHTS
  facing = n;
  daylight = Daylight(n);
#else
  tint.rgb *= Daylight(n);
#endif
}
#else
void main() {
  vec4 c = texture(_MainTex, place) * tint;
#ifdef CUT_OUT
  if (c.a < _Cutoff) discard;
#endif
#ifdef LIGHTS
  c.rgb *= daylight + PointLights(fromEye + eye.xyz, facing);
#endif
  result = Fogged(vec4(c.rgb + _AdditionalColor.rgb, c.a), fromEye);
}
#endif
