// A picture of things before nothing, on the interface. Its colours have been multiplied by their
// alpha already.
#include "common"

varying vec2 place;
varying vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  place = uv * textureArea.xy + textureArea.zw;
  tint = color * _Color;
}
#else
void main() {
  vec4 c = texture(_MainTex, place);
  result = vec4(c.rgb / max(c.a, 0.004), c.a) * tint;
}
#endif
