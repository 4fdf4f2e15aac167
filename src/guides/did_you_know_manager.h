// "Did you know?" hints: each introduces a feature and has a button that leads to it.
#pragma once

#include "framework/managers/manager.h"

/// Holds the hints and remembers which is next. TimeBasedDidYouKnowModule decides when one is due,
/// which is never in the first run of the game.
class DidYouKnowManager : public Common::Managers::Manager {
 public:
  static constexpr const char* currentDidYouKnowIndexID = "currentDidYouKnowIndexID";

  struct Hint {
    int number = 0;                  // identifies it in settings and translations
    std::string description, goTo;   // in English; translated as "didyouknow.<number>.…"
    std::string panel;               // the menu panel that the hint leads to; empty: the first
    std::vector<std::string> press;  // names of buttons pressed in order once the menu is open
    std::string needs;               // a screen's class; games without it drop the hint; optional
    bool showsKeys = false;          // it leads to the list of keys instead of the menu
    DESCRIBE(Hint, void, number, description, goTo, panel, press, needs, showsKeys)
    REQUIRED(number, description)
  };
  std::vector<Hint> hints;
  DESCRIBE(DidYouKnowManager, Manager, hints)

  /// Returns the index in `hints` of the hint to show next.
  int GetDidYouKnowIndexToDisplay() const;
  /// Returns the path of the sprite sheet that plays as the film of `hints[videoIndex]`; empty if
  /// the settings name none.
  std::string GetVideoFilePath(int videoIndex) const;
  /// Returns the path of the picture that the player presses to start the film of
  /// `hints[videoIndex]`; empty if the settings name none.
  std::string GetPlayImageFilePath(int videoIndex) const;
  bool NextHintEnabled() const { return hints.size() > 1; }
  bool GoToFeatureEnabled() const;
  /// Advances to the next hint, wrapping around after the last.
  void SetNextDidYouKnowIndex() const;
  /// Opens the feature of the current hint, if its setting "gotofeature.state" is 1 or 2.
  void OnGoToState();

  /// Whether a hint is due now. A true answer counts as a hint shown.
  bool HasToShowDidYouKnow() const;

  void Init() override {}
  void OnStart() override;

 private:
  static engine::Routine Press(std::vector<std::string> buttons);
};
