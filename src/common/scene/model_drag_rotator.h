#pragma once

#include "engine/canvas/pointer.h"

/// Lets the player turn a model by dragging over this UI area, usually a Preview. Otherwise the
/// model turns slowly by itself.
class ModelDragRotator : public engine::Component,
                         public engine::BeginDrag,
                         public engine::Drag,
                         public engine::EndDrag {
 public:
  float power = 0.5f;            // degrees of turn for each pixel dragged
  float autoRotePower = -0.25f;  // automatic turn, in degrees per 60th of a second
  /// Resets the scale of the model's first child when a model is set.
  bool resetChildToOneScale = false;
  bool autoRotateEnabled = true;
  DESCRIBE(ModelDragRotator, engine::Component, power, autoRotePower, resetChildToOneScale,
           autoRotateEnabled)

  /// The model that was set, or else the one that the object's Preview shows. May be null.
  engine::Object* modelToRotate() const;
  void SetModelToRotate(engine::Object* model);

  void OnBeginDrag(const engine::Pointer&) override { autoRotateEnabled = false; }
  void OnDrag(const engine::Pointer& finger) override { Turn(-finger.movement.x * power); }
  void OnEndDrag(const engine::Pointer&) override { autoRotateEnabled = true; }
  void OnFrame() override;

 private:
  void Turn(float degrees) const;

  engine::Ref<engine::Object> modelToRotate_;
};
