#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

/// Describes the reward that WatchXAdsPopUpState offers.
struct WatchXAdsPopUpStateStartParameter : StartParameter {
  std::vector<std::shared_ptr<engine::Sprite>> voxelSpritesToUnlock;  // pictures of the reward
  Common::Managers::StatsManager::AdReason reason =
      Common::Managers::StatsManager::AdReason::PELLMOR_TITLE;
  std::string translationKey = "menu.watch.ads";
  std::string description = "This comes next:";  // used if the key has no translation
  int numberOfAdsNeeded = 1;                     // replaces "{0}" in the description
  bool immediatelyAd = false;                    // requests the video at once, without a window
  /// With true, the popup shows the player's coins and requests no video. `onSuccess` must take the
  /// price.
  bool costsCoins = false;
  std::string rewardedTag;  // the name that is passed to RM::PostReward
  /// Called with true after the popup has closed and the screen below is on top again. Called with
  /// false if the video was refused; the popup then stays open, unless it has no window.
  std::function<void(bool granted)> onSuccess;
  /// Optional; replaces the text "Unlock" on the button.
  std::function<void(TranslateText&)> configWatchButton;
};

class WatchXAdsPopUpStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> popupDescription, unlockButtonText;
  engine::Ref<engine::Button> returnButton, unlockButton;
  engine::Ref<engine::Object> mainWindow, waitingOverlayObject, purse;
  engine::Ref<engine::Object> blocksToUnlockContainer;
  /// An inactive tile with a child "picture"; it is copied for each picture.
  engine::Ref<engine::Object> blockToUnlockTemplate;
  DESCRIBE(WatchXAdsPopUpStateConnector, UIConnector, popupDescription, unlockButtonText,
           returnButton, unlockButton, mainWindow, waitingOverlayObject, purse,
           blocksToUnlockContainer, blockToUnlockTemplate)
  REQUIRED(popupDescription, unlockButtonText, returnButton, unlockButton, mainWindow,
           waitingOverlayObject, purse, blocksToUnlockContainer, blockToUnlockTemplate)
};

/// The popup that shows a reward, and requests a rewarded video for it when the player presses its
/// button:
///
///   auto offer = std::make_shared<WatchXAdsPopUpStateStartParameter>();
///   offer->voxelSpritesToUnlock = pictures;
///   offer->onSuccess = [](bool granted) { if (granted) ... };
///   Manager::Get<StateMachineManager>().PushState<WatchXAdsPopUpState>(offer);
class WatchXAdsPopUpState : public PellmorUIState<WatchXAdsPopUpStateConnector> {
 public:
  /// After this many real seconds without an answer, the reward counts as granted.
  static constexpr double CALLBACK_TIME_OUT = 5;
  DESCRIBE(WatchXAdsPopUpState, PellmorUIState<WatchXAdsPopUpStateConnector>)

  bool hasBackground() const override { return false; }
  /// Needs a WatchXAdsPopUpStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  void OnFrame() override;

 private:
  /// True if answered videos go into the statistics, too, and not only those that timed out.
  virtual bool RecordsEveryVideo() const { return false; }
  void RecordVideo() const;
  void Ask();
  void OnAnswer(bool granted);
  void Wait(bool waiting);

  std::shared_ptr<WatchXAdsPopUpStateStartParameter> offer_;
  double waitsUntil_ = 0;  // the real time of the time-out; 0 while no answer is awaited
  /// The caller's callback waits in these until the screen below is on top again.
  std::function<void()> callOnClose_, callNextFrame_;
};

}  // namespace States
