#include "engine/canvas/widget.h"

#include "engine/canvas/stage.h"

namespace engine {

Material& Graphic::OwnMaterial() {
  if (!std::exchange(ownsMaterial_, true)) {
    if (material) {
      material = std::make_shared<Material>(*material);
    } else {
      material = std::make_shared<Material>();
      material->shader = "canvas";
      material->surface = Surface::Blended;
    }
  }
  return *material;
}

void Graphic::Join(Node& node) { node.touchable |= touchable; }

void Graphic::Paint(const Node& node, Painter& painter) {
  Color own = Tint();
  Color tint{Clamp01(own.r) * shade.r, Clamp01(own.g) * shade.g, Clamp01(own.b) * shade.b,
             Clamp01(own.a) * shade.a * node.alpha};
  if (tint.a <= 0) return;
  if (node.clip != Painter::Everywhere) {
    // Skips what is scrolled out of view, which is most of a long list. The margin is for shadows
    // and texts that are larger than their areas.
    Rect area = node.area->OnScreen();
    vec2 margin(64 * node.scale);
    if (node.clip.GetOverlappingRect({area.min - margin, area.max + margin}).Empty()) return;
  }
  if (Changed(node.size, node.scale) || drawnSize_ != node.size || drawnScale_ != node.scale) {
    drawnSize_ = node.size;
    drawnScale_ = node.scale;
    look_.Clear(node.scale);
    Redraw(look_, node.size);
  }
  look_.material = material;
  mat4 matrix = Stage::ToPixels(node);
  vec2 corner = -node.area->pivot * node.size;
  matrix[3] += matrix[0] * corner.x + matrix[1] * corner.y;
  painter.Add(look_, matrix, tint, node.clip);
}

}  // namespace engine
