#pragma once

#include "engine/canvas/pointer.h"

/// Beside a Preview, or on another area that can be touched: turns a model by dragging. It turns
/// slowly by itself while nobody does.
class ModelDragRotator : public engine::Component,
                         public engine::BeginDrag,
                         public engine::Drag,
                         public engine::EndDrag {
 public:
  float power = 0.5f;                 // degrees a pixel
  float autoRotePower = -0.25f;       // degrees in a 60th of a second
  bool resetChildToOneScale = false;  // of the model's first child, when the model is set
  bool autoRotateEnabled = true;
  DESCRIBE(ModelDragRotator, engine::Component, power, autoRotePower, resetChildToOneScale,
           autoRotateEnabled)

  /// The one that was set, or else what the preview beside it shows; none if there is none.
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
