#include "engine/graphics/overlay.h"

#include "engine/graphics/card.h"

namespace engine {

void DrawNow(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip) {
  Card::Begin();
  Card::Draw(mesh, triangleList, material, toClip);
}

mat4 PixelsToClip() {
  vec4 area = Card::Area();
  mat4 matrix(1);
  matrix[0][0] = 2 / area.z;
  matrix[1][1] = 2 / area.w;
  matrix[3] = {-1, -1, 0, 1};
  return matrix;
}

void ClipTo(vec4 pixels) { Card::Clip(pixels); }

}  // namespace engine
