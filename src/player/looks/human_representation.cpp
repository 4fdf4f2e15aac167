/*
 * Moves a model from its place in the scene into a temporary holder, and later back to its old
 * parent and transform. UIModeOn may be called again to place the same holder anew. UIModeOff ends
 * the loan for good: it clears the graphic, so later calls find no body.
 */
#include "player/looks/human_representation.h"

#include "common/scene/renderers_bounds.h"

using engine::Object, engine::Placement, engine::vec3;

namespace {
void UseRealTime(const Object& body, bool unscaled) {
  for (auto* animator : body.GetAllInChildren<engine::Animator>(engine::Search::All))
    animator->unscaled = unscaled;
}
}  // namespace

Object* HumanRepresentation::Body() const {
  return graphic_ ? graphic_->graphicRepresentation.Get() : nullptr;
}

void HumanRepresentation::UIModeOn(const Place& place) {
  Object* body = Body();
  if (!body) return;
  // Only the first call saves the transform; saving again would store the preview's pose as the
  // player's own.
  if (!holder_) {
    home_ = body->Parent();
    position_ = body->LocalPosition();
    rotation_ = body->LocalRotation();
    scale_ = body->LocalScale();
    holder_ = engine::CreateObject("HumanRepresentation");

    body->SetParent(holder_, Placement::KeepLocal);
    body->SetLocalRotation(engine::NoTurn);
    body->SetLocalScale(vec3(1));
    // The figure stands still, whatever the player was doing.
    if (auto* animator = graphic_->animator())
      for (const char* motion : {"walking", "sitting", "falling", "flying", "swimming"})
        animator->SetBool(motion, false);
    UseRealTime(*body, true);
    // The old offset must not count in the measured middle. A middle at (0, 0.9, 0) then puts the
    // body at (0, -0.9, 0), and the holder is scaled only after that.
    body->SetLocalPosition(vec3(0));
    body->SetLocalPosition(-Common::Utils::RenderersBounds::MiddlePoint(*body));
    holder_->SetLocalScale(vec3(graphic_->scaleFactor));
  }
  place(*holder_);
}

void HumanRepresentation::UIModeOff() {
  Object* body = Body();
  if (body && holder_) {
    UseRealTime(*body, false);
    // The body has to leave the holder before the holder is destroyed, or it would be destroyed
    // too.
    body->SetParent(home_, Placement::KeepLocal);
    body->SetLocalPosition(position_);
    body->SetLocalRotation(rotation_);
    body->SetLocalScale(scale_);
  }
  engine::Destroy(holder_);  // also destroys the body if the player is gone
  graphic_ = nullptr;
}

void HumanRepresentation::Show(bool shown) {
  if (holder_) holder_->SetActive(shown);
}

void HumanRepresentation::ShowHead(bool shown) {
  if (graphic_ && graphic_->head) graphic_->head->SetActive(shown);
}
