#include "engine/graphics/occlusion.h"

#include "engine/graphics/gpu.h"

namespace engine {

void DrawOcclusion(const Target& target, vec4 area) {
  // The shadows in corners are drawn into `rough`, and blurred into `smooth`. Both have half the
  // resolution of the picture, which is enough for soft shadows.
  static std::shared_ptr<Target> rough, smooth;
  int width = (target.Width() + 1) / 2, height = (target.Height() + 1) / 2;
  if (!rough || rough->Width() != width || rough->Height() != height) {
    rough = Target::Create(width, height);
    smooth = Target::Create(width, height);
  }
  vec4 half(glm::floor(vec2(area) / 2.0f), glm::ceil(vec2(area.z, area.w) / 2.0f));
  Gpu::DrawInto(*rough, half);
  Gpu::Cover("occlusion", target.DepthGpuId());
  Gpu::DrawInto(*smooth, half);
  Gpu::Cover("occlusion-blur", rough->Picture()->GpuId());
  Gpu::DrawInto(target, area);
  Gpu::Cover("occlusion-apply", smooth->Picture()->GpuId(), true);
}

}  // namespace engine
