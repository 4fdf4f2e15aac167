/*
 * Registers canvases with Stage while they are enabled, and applies the settings of canvases,
 * groups and masks to layout nodes in `Join`.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/stage.h"
#include "engine/graphics/window.h"

namespace engine {

REGISTER_COMPONENT(Canvas)
REGISTER_COMPONENT(CanvasGroup)
REGISTER_COMPONENT(Mask)

float Canvas::Scale() const {
  const Object* parent = Owner().Parent();
  if (const Canvas* outer = parent ? parent->GetInParents<Canvas>() : nullptr)
    return outer->Scale();
  // The smaller ratio lets the whole reference size fit: 1920 x 1080 pixels give min(1.5, 1.05),
  // about 1.05.
  vec2 ratios = vec2(Window::Width(), Window::Height()) / glm::max(referenceSize, vec2(1));
  return std::min(ratios.x, ratios.y);
}

void Canvas::Show(Object& view) {
  view.SetParent(&Owner(), Placement::KeepLocal);
  // The count already includes `view`, so among 4 children it gets index 2, just before the last.
  view.SetSiblingIndex(Owner().ChildCount() - 2);
}

void Canvas::Update() { Stage::Update(); }

void Canvas::Join(Node& node) {
  if (node.parent < 0) node.scale = Scale();
  node.order += order;
}

void Canvas::OnEnabled() { Stage::AddRoot(*this); }
void Canvas::OnDisabled() { Stage::RemoveRoot(*this); }

void CanvasGroup::Join(Node& node) {
  node.alpha *= Clamp01(alpha);
  node.interactable &= interactable;
  node.open &= touchable;
}

void Mask::Join(Node& node) { node.clips = true; }

}  // namespace engine
