// Hints on what else there is, each with a way there.
#pragma once

#include "framework/managers/manager.h"

/// When they come is said by TimeBasedDidYouKnowModule: never in the first run of the game.
class DidYouKnowManager : public Common::Managers::Manager {
 public:
  static constexpr const char* currentDidYouKnowIndexID = "currentDidYouKnowIndexID";

  struct Hint {
    int number = 0;                  // that settings and translations know it by
    std::string description, goTo;   // in English; translated as "didyouknow.<number>.…"
    std::string panel;               // the panel of the menu that it leads to; empty: the first
    std::vector<std::string> press;  // buttons that lead on from there, one after the other
    std::string needs;               // a screen; games without it have no such hint
    bool showsKeys = false;          // it leads to the list of keys instead of the menu
    DESCRIBE(Hint, void, number, description, goTo, panel, press, needs, showsKeys)
    REQUIRED(number, description)
  };
  std::vector<Hint> hints;
  DESCRIBE(DidYouKnowManager, Manager, hints)

  /// The hint whose turn it is.
  int GetDidYouKnowIndexToDisplay() const;
  /// The resource paths that the settings name for a hint; empty if they name none.
  std::string GetVideoFilePath(int videoIndex) const;
  std::string GetPlayImageFilePath(int videoIndex) const;
  bool NextHintEnabled() const { return hints.size() > 1; }
  bool GoToFeatureEnabled() const;
  /// After the last one comes the first.
  void SetNextDidYouKnowIndex() const;
  /// Opens what the hint is about.
  void OnGoToState();

  /// One is due: it counts as shown then.
  bool HasToShowDidYouKnow() const;

  void Init() override {}
  void OnStart() override;

 private:
  static engine::Routine Press(std::vector<std::string> buttons);
};
