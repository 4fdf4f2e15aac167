#pragma once

#include "framework/config/model_module.h"

namespace States {
class State;
}

namespace Common::Managers {

/// The contents of a policy popup.
struct PolicyPopupData {
  bool showCheckbox = false;
  std::string url;
  std::string messageKey = "policy.popup.message";
};

/// Picks one link at random from a list separated by white space. Empty if the list is.
std::string ParseMultiURL(std::string_view text);

/// The settings of the policy popups. Each is shown once, on the first of its screens that opens.
class PolicyPopupModule : public ModelModule {
 public:
  static constexpr int MAX_POPUPS = 5;

  /// True if a popup that wasn't shown yet belongs to this screen. It is cheap enough for every
  /// frame.
  bool ShouldShowInState(const States::State& state) const;
  /// Returns the contents of the first policy popup due on this screen, and marks it as shown.
  /// Returns a default PolicyPopupData if none is due.
  PolicyPopupData GetSettingsForState(const States::State& state);

  /// Whether the policy popup with that number has a checkbox.
  const SettingSeries<bool> ShouldShowCheckbox{this, "policy.popup.show.checkbox.{0}", MAX_POPUPS,
                                               false};
  /// The links of the policy popup with that number, separated by spaces; one is picked at random.
  const SettingSeries<std::string> GetUrl{this, "policy.popup.url.{0}", MAX_POPUPS, ""};
  /// The class names of the screens on which the popup with that number may open, separated by
  /// spaces, or "*" for all.
  const SettingSeries<std::string> GetStatesToShowIn{this, "policy.popup.states.{0}", MAX_POPUPS,
                                                     ""};
  const SettingSeries<std::string> GetMessageKey{this, "policy.popup.message.translation.key.{0}",
                                                 MAX_POPUPS, "policy.popup.message"};

 private:
  /// The number of the first policy popup not yet shown that may open on the screen `state`; -1 if
  /// there is none.
  int FindFor(const States::State& state) const;
};

}  // namespace Common::Managers
