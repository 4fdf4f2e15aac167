#pragma once

#include "engine/core/template.h"
#include "framework/managers/game_callbacks.h"
#include "screens/popups/top_notification.h"

/// A short text that is shown at the top of the screen for a moment.
class Toast : public TopNotification {
 public:
  DESCRIBE(Toast, TopNotification)

 protected:
  void PrepareToShow(bool setAtTop) override;
  /// Merges toasts with the same text, so that it is shown only once.
  bool Joins(ShowInformation& known, const ShowInformation& next) override {
    return known.information == next.information;
  }
};

/// Shows toasts from anywhere in the game. Leaving the world hides them:
///
///   Manager::Get<ToastManager>().ShowToast("World saved");
class ToastManager : public Common::Managers::Manager,
                     public Common::Managers::IGameCallbacksListener {
 public:
  std::shared_ptr<engine::Template> mainToasterTemplate;  // must contain a Toast
  DESCRIBE(ToastManager, Manager, mainToasterTemplate)

  void ShowToast(const std::string& text, float time = 1.5f);
  /// Takes back the toast with this text, which doesn't hold any more.
  void Withdraw(const std::string& text);
  void HideNotificationImmediately();
  /// The toast, created on first use; null without a template.
  Toast* toasterInstance();

  void Init() override;
  void OnGameplayRestarted() override { HideNotificationImmediately(); }

 private:
  engine::Ref<Toast> toaster_;
};
