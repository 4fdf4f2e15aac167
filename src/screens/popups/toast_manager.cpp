/*
 * Creates a single toast from the template on first use and passes texts to it; TopNotification
 * does the queueing and timing. Withdrawing and hiding use toaster_ directly, so that they don't
 * create a toast just to hide it.
 */
#include "screens/popups/toast_manager.h"

#include "engine/core/template.h"
#include "framework/managers/canvas_manager.h"

REGISTER_COMPONENT(Toast)
REGISTER_COMPONENT(ToastManager)

void Toast::PrepareToShow(bool setAtTop) {
  TopNotification::PrepareToShow(setAtTop);
  // Must follow the base call, which moves the toast to the canvas and keeps its local placement.
  Owner().GetOrAdd<engine::Area>().position = {0, 0};
}

void ToastManager::Init() { Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this); }

Toast* ToastManager::toasterInstance() {
  if (!toaster_ && mainToasterTemplate) {
    auto& canvas = Get<Common::Managers::CanvasManager>().canvas();
    toaster_ = engine::Instantiate(*mainToasterTemplate, &canvas.Owner())
                   .GetInChildren<Toast>(engine::Search::All);
  }
  return toaster_;
}

void ToastManager::ShowToast(const std::string& text, float time) {
  if (Toast* toast = toasterInstance())
    toast->Show(std::make_shared<TopNotification::ShowInformation>(text, time, true));
}

void ToastManager::Withdraw(const std::string& text) {
  if (toaster_) toaster_->Withdraw(text);
}

void ToastManager::HideNotificationImmediately() {
  if (toaster_) toaster_->HideImmediately();
}
