// Settings of links and languages that other variants of the game use.
#pragma once

#include "common/core/conversions.h"
#include "framework/config/model_module.h"
#include "framework/config/modules/policy_popup_module.h"

namespace Common::Managers {

/// The settings of the extra link buttons, numbered 1 to 9, that a title screen may have.
class AdditionalTitleButtonsModule : public ModelModule {
 public:
  const SettingSeries<bool> IsButtonEnabled{this, "title.additional.button.{0}.enabled", 10, false};
  const SettingSeries<std::string> GetButtonLink{this, "title.additional.button.{0}.link", 10, ""};
};

/// The link to the game's fan page.
class FBFanpageModule : public ModelModule {
 public:
  const Setting<std::string> GetFBURL{this, "fb.link.url", ""};
  const Setting<bool> IsFBLinkEnabled{this, "fb.link.enabled", true};
  const Setting<std::string> GetFBTitleURL{this, "fb.link.title.url", ""};
  const Setting<bool> IsFBLinkTitleEnabled{this, "fb.link.title.enabled", false};
};

class MultiplayerModule : public ModelModule {
 public:
  bool MultiplayerEnabled() const { return showMultiplayer_() > 0; }

 private:
  const Setting<int> showMultiplayer_{this, "show.multiplayer", 0};
};

/// The links to the publisher's other games.
class SeeOtherGamesModule : public ModelModule {
 public:
  const Setting<bool> IsSOGEnabled{this, "seeothergames.enabled", false};
  /// Returns one of the Android links to the publisher's other games at random, or "" if none is
  /// set.
  std::string GetSOGURL() const { return ParseMultiURL(GetAndroidSOGURL()); }
  const Setting<std::string> GetAndroidSOGURL{this, "android.seeothergames.url", ""};
  const Setting<std::string> GetiOSSOGURL{this, "ios.seeothergames.url", ""};
  const Setting<std::string> GetWebGLSOGURL{this, "webgl.seeothergames.url", ""};
};

class TranslationSettingsModule : public ModelModule {
 public:
  std::vector<std::string_view> GetAvailableLanguages() const {
    return Split(availableLanguages_(), ';');
  }

 private:
  const Setting<std::string> availableLanguages_{this, "available.languages", "english;french"};
};

}  // namespace Common::Managers
