// The user interface: unlit and without fog.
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
void main() { result = texture(_MainTex, texturePoint) * tint; }
#endif
