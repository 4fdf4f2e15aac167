/*
 * Shows key explanations as toasts and remembers the text of the latest one, which is what later
 * picks out the toast to withdraw.
 */
#include "screens/play/key_hint.h"

#include "engine/input/input.h"
#include "framework/config/translations_manager.h"
#include "screens/play/controls_for.h"
#include "screens/popups/toast_manager.h"

namespace {
std::string latest;  // the text of the latest hint
}

void ShowKeyHint(const char* key, const char* english) {
  constexpr float Seconds = 5;
  auto* toasts = engine::FindFirst<ToastManager>();
  if (!toasts || ControlsFor::InUse() != ControlsFor::Hands::Desktop) return;
  // Stored after the key names are filled in, since HideKeyHint must pass the text exactly as it
  // was shown.
  latest = engine::Input::NameKeys(Common::Managers::TranslationsManager::GetText(key, english));
  toasts->ShowToast(latest, Seconds);
}

void HideKeyHint() {
  if (auto* toasts = engine::FindFirst<ToastManager>()) toasts->Withdraw(latest);
}
