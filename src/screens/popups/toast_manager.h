#pragma once

#include "engine/core/template.h"
#include "framework/managers/manager.h"
#include "screens/popups/top_notification.h"

/// A notice of a few words in the middle of the screen.
class Toast : public TopNotification {
 public:
  DESCRIBE(Toast, TopNotification)

 protected:
  void PrepareToShow(bool setAtTop) override;
};

/// Tells the player short things from anywhere:
///
///   Manager::Get<ToastManager>().ShowToast("World saved");
class ToastManager : public Common::Managers::Manager {
 public:
  std::shared_ptr<engine::Template> mainToasterTemplate;  // holds a Toast
  DESCRIBE(ToastManager, Manager, mainToasterTemplate)

  void ShowToast(const std::string& text, float time = 1.5f);
  void HideNotificationImmediately();
  /// Made when it is first asked for; none without a template.
  Toast* toasterInstance();

  void Init() override {}

 private:
  engine::Ref<Toast> toaster_;
};
