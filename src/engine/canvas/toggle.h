// A check box or switch.
#pragma once

#include "engine/canvas/control.h"
#include "engine/core/event.h"

namespace engine {

class Toggle;

/// Makes the toggles below it radio buttons: at most one is on.
class ToggleGroup : public Component {
 public:
  bool mayBeOff = false;  // true: a click on the toggle that is on switches it off
  DESCRIBE(ToggleGroup, Component, mayBeOff)

  /// The toggle that is on, or null if all are off.
  Toggle* Chosen() const { return chosen_; }

 private:
  friend class Toggle;
  Ref<Toggle> chosen_;
};

/// A check box, or a radio button if it is below a ToggleGroup: <Toggle on="true" mark="check"/>
class Toggle : public Control, public PointerClick, public Submit {
 public:
  bool on = false;    // to change it, call `Set`
  Ref<Graphic> mark;  // shown while the toggle is on
  DESCRIBE(Toggle, Control, on, mark)

  Event<bool> changed;
  /// Switches the toggle and raises `changed`, unless it is so already. In a group, the toggle that
  /// was on goes off first.
  void Set(bool on);

  void Join(Node& node) override;
  void OnEnabled() override;
  void OnPointerClick(const Pointer&) override { OnSubmit(); }
  void OnSubmit() override;

 protected:
  float PressShrink() const override { return 0.06f; }

 private:
  ToggleGroup* Group() const { return Owner().GetInParents<ToggleGroup>(); }
};

}  // namespace engine
