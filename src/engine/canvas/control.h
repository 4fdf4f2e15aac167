// The base class of buttons, toggles, sliders and text fields.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/canvas/widget.h"

namespace engine {

/// A widget that answers presses with a tint and a small motion.
class Control : public Widget, public PointerDown, public PointerUp {
 public:
  bool interactable = true;
  /// With Transition::None the control changes neither its colour nor its size.
  enum class Transition { Colors, None } transition = Transition::Colors;
  Color normalColor, hoveredColor{0.94f, 0.96f, 1, 1}, pressedColor{0.82f, 0.84f, 0.88f, 1},
      disabledColor{0.75f, 0.75f, 0.75f, 0.6f};  // tints for `picture`, one for each state
  Ref<Graphic> picture;  // the graphic that is tinted; by default the one on the same object
  DESCRIBE(Control, Widget, interactable, transition, normalColor, hoveredColor, pressedColor,
           disabledColor, picture)

  /// True if the control and all canvas groups above it are interactable.
  bool Usable() const { return interactable && groupUsable_; }
  bool Held() const { return held_; }

  void Join(Node& node) override;
  void OnDisabled() override { held_ = false; }
  void OnPointerDown(const Pointer&) override { held_ = Usable(); }
  void OnPointerUp(const Pointer&) override { held_ = false; }

 protected:
  /// The fraction by which the control shrinks while it is pressed.
  virtual float PressShrink() const { return 0; }

 private:
  bool held_ = false, groupUsable_ = true;
  Color shade_;
  float pressed_ = 0;    // the progress of the press animation, 0..1
  double shownAt_ = -1;  // real time of the last layout; negative before the first
};
DESCRIBE_ENUM_IN(Control, Transition, Colors, None)

}  // namespace engine
