#include "engine/graphics/occlusion.h"

#include "engine/graphics/card.h"

namespace engine {

void DrawOcclusion(const Target& target, vec4 area) {
  // Half the size in each direction is enough for soft shade.
  static std::shared_ptr<Target> rough, smooth;
  int width = (target.Width() + 1) / 2, height = (target.Height() + 1) / 2;
  if (!rough || rough->Width() != width || rough->Height() != height) {
    rough = Target::Create(width, height);
    smooth = Target::Create(width, height);
  }
  vec4 half(glm::floor(vec2(area) / 2.0f), glm::ceil(vec2(area.z, area.w) / 2.0f));
  Card::DrawInto(*rough, half);
  Card::Cover("occlusion", target.DepthOnCard());
  Card::DrawInto(*smooth, half);
  Card::Cover("occlusion-blur", rough->Picture()->NumberOnCard());
  Card::DrawInto(target, area);
  Card::Cover("occlusion-apply", smooth->Picture()->NumberOnCard(), true);
}

}  // namespace engine
