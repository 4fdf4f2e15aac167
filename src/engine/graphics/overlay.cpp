/*
 * Forwards immediate drawing and clipping to Gpu, and computes the matrix for drawing in pixels.
 */
#include "engine/graphics/overlay.h"

#include "engine/graphics/gpu.h"

namespace engine {

void DrawNow(const Mesh& mesh, int triangleList, const Material& material, const mat4& toClip) {
  Gpu::Begin();
  Gpu::Draw(mesh, triangleList, material, toClip);
}

mat4 PixelsToClip() {
  vec4 area = Gpu::Area();
  mat4 matrix(1);
  // In a viewport 800 pixels wide, x = 600 becomes 600 * 2 / 800 - 1 = 0.5.
  matrix[0][0] = 2 / area.z;
  matrix[1][1] = 2 / area.w;
  matrix[3] = {-1, -1, 0, 1};
  return matrix;
}

void ClipTo(vec4 pixels) { Gpu::Clip(pixels); }

}  // namespace engine
