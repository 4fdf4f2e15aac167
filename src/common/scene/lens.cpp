/*
 * Recomputes the field of view from the base and all current changes whenever one of them is
 * altered, so no error builds up. A base of 60 with changes of 10 and -5 gives 65.
 */
#include "common/scene/lens.h"

REGISTER_COMPONENT(Lens)

Lens& Lens::Of(engine::Camera& camera) {
  if (auto* lens = camera.Owner().Get<Lens>()) return *lens;
  auto& lens = camera.Owner().Add<Lens>();
  lens.base_ = camera.fieldOfView;
  return lens;
}

void Lens::SetBase(float degrees) {
  base_ = degrees;
  Adjust();
}

void Lens::Adjust() {
  float& total = Owner().Get<engine::Camera>()->fieldOfView = base_;
  for (const Change* change : changes_) total += change->degrees_;
}

void Lens::Change::Widen(engine::Camera& camera, float degrees) {
  // On the same lens only the amount is replaced, so a change is listed at most once. Another
  // camera's lens first ends the change on the old one.
  if (Lens& lens = Lens::Of(camera); lens_ != &lens) {
    End();
    lens_ = lens;
    lens.changes_.push_back(this);
  }
  degrees_ = degrees;
  lens_->Adjust();
}

void Lens::Change::End() {
  Lens* lens = std::exchange(lens_, nullptr);
  // Null if the change never began, has already ended or has outlived its lens.
  if (!lens) return;
  std::erase(lens->changes_, this);
  lens->Adjust();
}
