// Draws colours without any lighting, as for signs and effects.
#include "common"

uniform float _Cutoff;  // 0.5; CUT_OUT discards pixels with a lower alpha

varying vec2 texturePoint;
varying vec4 tint;
varying float clearness;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  texturePoint = uv * textureArea.xy + textureArea.zw;
  clearness = Clearness((toWorld * vec4(position, 1)).xyz);
  tint = color * _Color;
}
#else
void main() {
  vec4 c = texture(_MainTex, texturePoint) * tint;
#ifdef CUT_OUT
  if (c.a < _Cutoff) discard;
  c.a = 1.0;
#endif
  result = Fogged(c, clearness);
}
#endif
