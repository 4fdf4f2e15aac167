// Draws the render target of a Preview in the user interface. Its colours are premultiplied with
// their alpha.
#include "common"

varying vec2 texturePoint;
varying vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = toClip * vec4(position, 1);
  texturePoint = uv * textureArea.xy + textureArea.zw;
  tint = color * _Color;
}
#else
void main() {
  vec4 c = texture(_MainTex, texturePoint);
  result = vec4(c.rgb / max(c.a, 0.004), c.a) * tint;
}
#endif
