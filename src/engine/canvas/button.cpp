/*
 * Turns pointer clicks and submits into `Click`, which offers `onClick` to the owner and then its
 * parents, and raises `clicked` last.
 */
#include "engine/canvas/button.h"

#include "engine/core/log.h"

namespace engine {

REGISTER_COMPONENT(Button)

void Button::Click() {
  // The operation may destroy this button; `clicked` is then skipped.
  Ref<Button> self = this;
  if (!onClick.empty()) {
    Object* receiver = &Owner();
    while (receiver && !receiver->Send(onClick)) receiver = receiver->Parent();
    if (!receiver) Log::Error("Nothing above \"", Owner().Name(), "\" has an operation ", onClick);
  }
  if (self) clicked();
}

void Button::OnPointerClick(const Pointer&) {
  if (Usable()) Click();
}
void Button::OnSubmit() {
  if (Usable()) Click();
}

}  // namespace engine
