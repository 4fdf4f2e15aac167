// Values that are chosen by dragging.
#pragma once

#include "engine/canvas/control.h"
#include "engine/core/event.h"

namespace engine {

/// Picks a number by dragging: <Slider min="0" max="10" step="1" value="5" fill="fill"/>
class Slider : public Control, public Drag {
 public:
  float min = 0, max = 1;
  float step = 0;         // `value` snaps to multiples of this; 0 for no snapping
  bool vertical = false;  // true: the value grows upwards instead of to the right
  float value = 0;        // change it with `Set`, which clamps it and raises `changed`
  Ref<Area> fill;         // the bar from the slider's start to its value; may be null
  Ref<Area> handle;       // the knob that is placed at the value; may be null
  DESCRIBE(Slider, Control, min, max, step, vertical, value, fill, handle)

  Event<float> changed;
  void Set(float value);
  /// The value as a fraction of the range, 0..1.
  float Fraction() const;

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
  float value = 1;    // the scroll position: 0 at the left or lower end, 1 at the other
  float size = 0.2f;  // the handle's length as a fraction of the bar's; 1 hides the bar
  Ref<Area> handle;
  DESCRIBE(Scrollbar, Control, vertical, value, size, handle)

  /// Raised when the player moves the scrollbar's handle.
  Event<float> changed;

  void Join(Node& node) override;
  void OnPointerDown(const Pointer& finger) override;
  void OnDrag(const Pointer& finger) override;

 private:
  /// The dragging finger's offset from the handle's start, as a fraction of the scrollbar's length.
  float grip_ = 0;
};

}  // namespace engine
