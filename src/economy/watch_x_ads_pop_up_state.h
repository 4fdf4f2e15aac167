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
  /// The popup's text in English, shown if `translationKey` has no translation.
  std::string description = "This comes next:";
  /// Only displayed, in place of "{0}" in the description. It may count videos, coins or tickets;
  /// it does not change how many videos the popup requests.
  int numberOfAdsNeeded = 1;
  bool immediatelyAd = false;  // requests the rewarded video at once, without showing the popup
  /// If true, the popup shows the player's coins and requests no video. It takes no coins itself:
  /// `onSuccess` must do that.
  bool costsCoins = false;
  std::string rewardedTag;  // the reward's name in the log
  /// Called with true when the reward is granted, after the popup has closed. Called with false if
  /// the video was refused; the popup then stays open, unless `immediatelyAd` is set. Not called if
  /// the player just closes the popup.
  std::function<void(bool granted)> onSuccess;
  /// Optional callback that replaces the text "Unlock" on the popup's button.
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
  /// If a video request gets no answer within this many real seconds, the reward counts as granted.
  static constexpr double CALLBACK_TIME_OUT = 5;
  DESCRIBE(WatchXAdsPopUpState, PellmorUIState<WatchXAdsPopUpStateConnector>)

  bool hasBackground() const override { return false; }
  /// Opens the popup. Throws unless the parameter is a WatchXAdsPopUpStateStartParameter.
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  void OnFrame() override;

 private:
  /// True if video requests that got an answer go into the statistics, too, and not only those that
  /// timed out.
  virtual bool RecordsEveryVideo() const { return false; }
  void RecordVideo() const;
  void Ask();
  void OnAnswer(bool granted);
  void Wait(bool waiting);

  std::shared_ptr<WatchXAdsPopUpStateStartParameter> offer_;
  double waitsUntil_ = 0;  // the real time of the time-out; 0 while no answer is awaited
  /// The pending call of `onSuccess`. It waits in `callOnClose_` until the popup closes, then in
  /// `callNextFrame_` until the screen below is on top again.
  std::function<void()> callOnClose_, callNextFrame_;
};

}  // namespace States
