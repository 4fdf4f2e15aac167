#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the hints on the game's features: when they appear, and each hint's video and
/// picture.
class TimeBasedDidYouKnowModule : public ModelModule {
 public:
  static constexpr int MaxHints = 50;
  static constexpr auto invalidName = "invalidName";  // stands for no video or picture

  const Setting<bool> IsDidYouKnowEnabled{this, "didyouknow.popup.enabled", false};
  /// True if a hint is due after `passedTime` seconds of play. That hint then counts as shown.
  bool HasToShowDidYouKnow(float passedTime);
  /// Returns the names of the video and of its button's picture, for each hint that has both.
  std::vector<std::pair<std::string, std::string>> GetVideoImagePairNames() const;
  /// True if the hint has a button that opens its feature.
  const SettingSeries<bool> IsGoToFeatureEnabled{this, "didyouknow.popup.{0}.gotofeature.enabled",
                                                 MaxHints, false};
  /// Whether the button of the hint with that number works: with 1 or 2 it opens the hint's
  /// feature, usually in the pause menu; with other values it opens nothing.
  const SettingSeries<int> GetGoToState{this, "didyouknow.popup.{0}.gotofeature.state", MaxHints,
                                        0};
  /// The name of the hint's video, which is a sheet of frames; `invalidName` for none.
  const SettingSeries<std::string> videoName{this, "didyouknow.popup.{0}.videoname", MaxHints,
                                             invalidName};
  /// The name of the picture on the button that starts the hint's video; `invalidName` for none.
  const SettingSeries<std::string> playImageName{this, "didyouknow.popup.{0}.playimagename",
                                                 MaxHints, invalidName};

 private:
  const Setting<int> didYouKnowFirstTime_{this, "didyouknow.popup.firsttime", 600};
  const Setting<int> didYouKnowTimeDivider_{this, "didyouknow.popup.nexttimedivider", 900};

  int showsCount_ = 0;  // the number of hints shown since the game was launched
};

}  // namespace Common::Managers
