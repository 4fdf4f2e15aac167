// The interface: colours as they are, without air between them and the eye.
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
void main() { result = texture(_MainTex, place) * tint; }
#endif
