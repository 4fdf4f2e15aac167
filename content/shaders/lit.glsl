// The standard shader of world objects: lit by the sun, ambient light and the nearest lamps.
#include "common"

uniform float _Cutoff;  // 0.5; CUT_OUT discards pixels with a lower alpha
uniform vec4 _AdditionalColor;  // 0 0 0 0; added to the lit colour

varying vec2 texturePoint;
#ifdef TILES
uniform float _TileSize;  // 0.03125; the side length of a tile, as a fraction of the texture
flat varying vec2 tile;
#endif
varying vec4 tint;
varying float clearness;
#ifdef LIGHTS
varying vec3 worldPoint;
varying vec3 daylight;
varying vec3 worldNormal;
#endif

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  texturePoint = uv * textureArea.xy + textureArea.zw;
#ifdef TILES
  tile = uv2;
#endif
  vec3 at = (toWorld * vec4(position, 1)).xyz;
  clearness = Clearness(at);
  vec3 n = normalize(normalToWorld * normal);
  tint = color * _Color;
#ifdef LIGHTS
  worldPoint = at;
  worldNormal = n;
  daylight = Daylight(n);
#else
  tint.rgb *= Daylight(n);
#endif
}
#else
void main() {
#ifdef TILES
  vec2 inside = clamp(fract(texturePoint * (1.0 / _TileSize)), 0.001, 0.999) * _TileSize;
  vec4 c = textureGrad(_MainTex, tile.x < 0.0 ? texturePoint : tile + inside, dFdx(texturePoint),
                       dFdy(texturePoint));
  c *= tint;
#else
  vec4 c = texture(_MainTex, texturePoint);
#ifdef GLOWING
  vec4 texel = c;
#endif
  c *= tint;
#endif
#ifdef CUT_OUT
  if (c.a < _Cutoff) discard;
  c.a = 1.0;
#endif
#ifdef LIGHTS
  c.rgb *= daylight + PointLights(worldPoint, worldNormal);
#endif
#ifdef GLOWING
  float glow = min(2.0 * (1.0 - texel.a), 1.0);
  c.rgb = mix(c.rgb, texel.rgb, glow);
  result = Fogged(c, clearness + 0.3 * glow);  // glowing parts are visible from farther away
#else
  result = Fogged(vec4(c.rgb + _AdditionalColor.rgb, c.a), clearness);
#endif
}
#endif
