/*
 * Turns the model from two sources: drag events call Turn directly, and OnFrame calls it while no
 * drag has switched autoRotateEnabled off. Each turn looks the model up again, so a Preview that
 * shows another model is followed.
 */
#include "common/scene/model_drag_rotator.h"

#include "engine/canvas/preview.h"
#include "engine/core/clock.h"

REGISTER_COMPONENT(ModelDragRotator)

engine::Object* ModelDragRotator::modelToRotate() const {
  if (modelToRotate_) return modelToRotate_;
  const auto* preview = Owner().Get<engine::Preview>();
  return preview ? preview->Shown() : nullptr;
}

void ModelDragRotator::SetModelToRotate(engine::Object* model) {
  modelToRotate_ = model;
  if (model && resetChildToOneScale && model->ChildCount() > 0)
    model->Child(0).SetLocalScale(engine::vec3(1));
}

void ModelDragRotator::Turn(float degrees) const {
  if (engine::Object* model = modelToRotate()) model->Rotate({0, degrees, 0});
}

// The default power of -0.25 gives -0.25 * 60 = -15 degrees a second at any frame rate.
void ModelDragRotator::OnFrame() {
  // Most screens pause the game time, so the model turns in real time.
  if (autoRotateEnabled) Turn(autoRotePower * 60 * engine::Clock::UnscaledDelta());
}
