// Blurs the ambient occlusion by averaging 4 x 4 pixels.
#include "common"

#ifdef VERTEX
void main() { gl_Position = vec4(position, 1); }
#else
void main() {
  vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
  vec4 sum = vec4(0);
  // With linear filtering, a sample between four pixels is their average.
  for (float x = -0.5; x < 2.0; x += 2.0)
    for (float y = -0.5; y < 2.0; y += 2.0)
      sum += texture(_MainTex, (gl_FragCoord.xy + vec2(x, y)) * pixel);
  result = sum / 4.0;
}
#endif
