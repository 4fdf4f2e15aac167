#pragma once

#include "framework/config/model_module.h"

namespace States {
class State;
}

namespace Common::Managers {

/// What a popup about the game's rules shows.
struct PolicyPopupData {
  bool showCheckbox = false;
  std::string url;
  std::string messageKey = "policy.popup.message";
};

/// Any piece of a text that lists links between white space; empty if there is none.
std::string ParseMultiURL(std::string_view text);

/// Popups about the game's rules. Each is shown once, on the first of its screens.
class PolicyPopupModule : public ModelModule {
 public:
  static constexpr int MAX_POPUPS = 5;

  /// Some popup waits for this screen. Cheap enough for every frame.
  bool ShouldShowInState(const States::State& state) const;
  /// The first of them, which counts as shown from now on. The default values if there is none.
  PolicyPopupData GetSettingsForState(const States::State& state);

  // Of popup i.
  const SettingSeries<bool> ShouldShowCheckbox{this, "policy.popup.show.checkbox.{0}", MAX_POPUPS,
                                               false};
  /// One or more links, to choose from.
  const SettingSeries<std::string> GetUrl{this, "policy.popup.url.{0}", MAX_POPUPS, ""};
  /// Names of screens, or "*" for all.
  const SettingSeries<std::string> GetStatesToShowIn{this, "policy.popup.states.{0}", MAX_POPUPS,
                                                     ""};
  const SettingSeries<std::string> GetMessageKey{this, "policy.popup.message.translation.key.{0}",
                                                 MAX_POPUPS, "policy.popup.message"};

 private:
  /// The number of the popup, -1 for none.
  int FindFor(const States::State& state) const;
};

}  // namespace Common::Managers
