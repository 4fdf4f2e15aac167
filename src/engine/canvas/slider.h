// Values that are chosen by dragging.
#pragma once

#include "engine/canvas/control.h"
#include "engine/core/event.h"

namespace engine {

/// <Slider min="0" max="10" step="1" value="5" fill="fill" handle="handle"/>
class Slider : public Control, public Drag {
 public:
  float min = 0, max = 1;
  float step = 0;         // the value snaps to multiples of it; 0 for no snapping
  bool vertical = false;  // grows upwards instead of to the right
  float value = 0;        // change it with `Set`, which clamps it and raises the event
  Ref<Area> fill;         // is stretched from the start to the value
  Ref<Area> handle;       // is placed at the value
  DESCRIBE(Slider, Control, min, max, step, vertical, value, fill, handle)

  Event<float> changed;
  void Set(float value);
  /// The value as a fraction of the range, 0..1.
  float Part() const;

  void Join(Node& node) override;
  void OnPointerDown(const Pointer& finger) override;
  void OnDrag(const Pointer& finger) override;

 private:
  void Follow(vec2 pixel);
};

/// A scrollbar. A ScrollView keeps its position and length up to date.
class Scrollbar : public Control, public Drag {
 public:
  bool vertical = true;
  float value = 1;    // 0 at the left or the lower end, 1 at the right or the upper one
  float size = 0.2f;  // the handle's part of the length
  Ref<Area> handle;
  DESCRIBE(Scrollbar, Control, vertical, value, size, handle)

  /// Raised when the player moves the handle.
  Event<float> changed;

  void Join(Node& node) override;
  void OnPointerDown(const Pointer& finger) override;
  void OnDrag(const Pointer& finger) override;

 private:
  float grip_ = 0;  // where on the handle the finger holds it, as a part of the length
};

}  // namespace engine
