// Base of what can be operated: buttons, toggles, sliders, text fields.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/canvas/widget.h"

namespace engine {

/// Shows by its colour and a small motion what the player does with it.
class Control : public Widget, public PointerDown, public PointerUp {
 public:
  bool interactable = true;
  /// None leaves colour and size to others.
  enum class Transition { Colors, None } transition = Transition::Colors;
  Color normalColor, hoveredColor{0.94f, 0.96f, 1, 1}, pressedColor{0.82f, 0.84f, 0.88f, 1},
      disabledColor{0.75f, 0.75f, 0.75f, 0.6f};  // multiplied into the picture's own
  Ref<Graphic> picture;  // takes the colours; the one beside it if not named
  DESCRIBE(Control, Widget, interactable, transition, normalColor, hoveredColor, pressedColor,
           disabledColor, picture)

  /// Interactable, and in no group that isn't.
  bool Usable() const { return interactable && groupUsable_; }
  bool Held() const { return held_; }

  void Join(Node& node) override;
  void OnDisabled() override { held_ = false; }
  void OnPointerDown(const Pointer&) override { held_ = Usable(); }
  void OnPointerUp(const Pointer&) override { held_ = false; }

 protected:
  /// How much smaller it gets while it is pressed.
  virtual float Squeeze() const { return 0; }

 private:
  bool held_ = false, groupUsable_ = true;
  Color shade_;
  float pressed_ = 0;  // 0..1
  double shownAt_ = -1;
};
DESCRIBE_ENUM_IN(Control, Transition, Colors, None)

}  // namespace engine
