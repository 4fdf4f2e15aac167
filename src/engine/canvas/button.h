// A push button.
#pragma once

#include "engine/canvas/control.h"
#include "engine/core/event.h"

namespace engine {

/// A push button. <Button onClick="OpenShop"/> calls the operation OpenShop on its own object, or
/// else on the nearest parent that has one; code listens to `clicked`:
///
///   button->clicked.Add(*this, [this] { Open(); });
class Button : public Control, public PointerClick, public Submit {
 public:
  std::string onClick;
  DESCRIBE(Button, Control, onClick)

  /// Raised on a click, after the operation `onClick` has run.
  Event<> clicked;
  /// Calls the operation `onClick` and raises `clicked`, even while the button isn't interactable.
  void Click();

  void OnPointerClick(const Pointer&) override;
  void OnSubmit() override;

 protected:
  float PressShrink() const override { return 0.06f; }
};

}  // namespace engine
