// Lit by the sun, the surroundings and the nearest lights: nearly everything in the world.
#include "common"

uniform float _Cutoff;          // 0.5
uniform vec4 _AdditionalColor;  // 0 0 0 0

varying vec2 place;
#ifdef TILES
uniform float _TileSize;  // 0.03125
varying vec2 tile;
#endif
varying vec4 tint;
varying float clearness;
#ifdef LIGHTS
varying vec3 where;
varying vec3 daylight;
varying vec3 facing;
#endif

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  place = uv * textureArea.xy + textureArea.zw;
#ifdef TILES
  tile = uv2;
#endif
  vec3 at = (toWorld * vec4(position, 1)).xyz;
  clearness = Clearness(at);
  vec3 n = normalize(normalToWorld * normal);
  tint = color * _Color;
#ifdef LIGHTS
  where = at;
  facing = n;
  daylight = Daylight(n);
#else
  tint.rgb *= Daylight(n);
#endif
}
#else
void main() {
#ifdef TILES
  vec2 inside = clamp(fract((place - tile) / _TileSize), 0.001, 0.999) * _TileSize;
  vec4 c = textureGrad(_MainTex, tile.x < 0.0 ? place : tile + inside, dFdx(place), dFdy(place));
  c *= tint;
#else
  vec4 c = texture(_MainTex, place);
#ifdef GLOWING
  vec4 own = c;
#endif
  c *= tint;
#endif
#ifdef CUT_OUT
  if (c.a < _Cutoff) discard;
  c.a = 1.0;
#endif
#ifdef LIGHTS
  c.rgb *= daylight + PointLights(where, facing);
#endif
#ifdef GLOWING
  float glow = min(2.0 * (1.0 - own.a), 1.0);  // so small lights are seen from afar, too
  c.rgb = mix(c.rgb, own.rgb, glow);
  result = Fogged(c, clearness + 0.3 * glow);
#else
  result = Fogged(vec4(c.rgb + _AdditionalColor.rgb, c.a), clearness);
#endif
}
#endif
