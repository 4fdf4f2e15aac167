// "Did you know?" hints: each introduces a feature and has a button that leads to it.
#pragma once

#include "framework/managers/manager.h"

/// Holds the hints and remembers which is next. TimeBasedDidYouKnowModule decides when one is due,
/// which is never in the first run of the game.
class DidYouKnowManager : public Common::Managers::Manager {
 public:
  static constexpr const char* currentDidYouKnowIndexID = "currentDidYouKnowIndexID";

  struct Hint {
    int number = 0;  // the hint's id in settings and translation keys
    /// The hint's text and the caption for going to its feature, in English; translated as
    /// "didyouknow.<number>.…".
    std::string description, goTo;
    std::string panel;  // the menu panel that the hint opens; empty for the first panel
    std::vector<std::string> press;  // names of buttons pressed in order once the menu is open
    /// The class name of a screen without which the hint is dropped; empty if none is needed.
    std::string needs;
    bool showsKeys = false;  // the hint opens the list of key bindings instead of the menu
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
