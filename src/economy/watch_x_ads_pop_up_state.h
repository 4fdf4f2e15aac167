#pragma once

#include "engine/canvas/button.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

/// What the popup offers.
struct WatchXAdsPopUpStateStartParameter : StartParameter {
  std::vector<std::shared_ptr<engine::Sprite>> voxelSpritesToUnlock;  // shown as tiles
  Common::Managers::StatsManager::AdReason reason =
      Common::Managers::StatsManager::AdReason::PELLMOR_TITLE;
  std::string translationKey = "menu.watch.ads";
  std::string description = "This comes next:";  // where the key has no translation
  int numberOfAdsNeeded = 1;                     // takes the place of "{0}" in either
  bool immediatelyAd = false;                    // asks at once, without the window
  bool costsCoins = false;                       // shows how many the player has
  std::string rewardedTag;                       // as RM::PostReward has it
  /// True: called when the popup has closed and the screen below is back. False: refused; then the
  /// popup stays, but for one without a window.
  std::function<void(bool granted)> onSuccess;
  /// Other words on the button than "Unlock".
  std::function<void(TranslateText&)> configWatchButton;
};

class WatchXAdsPopUpStateConnector : public UIConnector {
 public:
  engine::Ref<TranslateText> popupDescription, unlockButtonText;
  engine::Ref<engine::Button> returnButton, unlockButton;
  engine::Ref<engine::Object> mainWindow, waitingOverlayObject, purse;
  engine::Ref<engine::Object> blocksToUnlockContainer;
  engine::Ref<engine::Object> blockToUnlockTemplate;  // with a "picture"; switched off, and copied
  DESCRIBE(WatchXAdsPopUpStateConnector, UIConnector, popupDescription, unlockButtonText,
           returnButton, unlockButton, mainWindow, waitingOverlayObject, purse,
           blocksToUnlockContainer, blockToUnlockTemplate)
  REQUIRED(popupDescription, unlockButtonText, returnButton, unlockButton, mainWindow,
           waitingOverlayObject, purse, blocksToUnlockContainer, blockToUnlockTemplate)
};

/// Shows what the player can have for a press, and gives it to him:
///
///   auto offer = std::make_shared<WatchXAdsPopUpStateStartParameter>();
///   offer->voxelSpritesToUnlock = pictures;
///   offer->onSuccess = [](bool granted) { if (granted) ... };
///   Manager::Get<StateMachineManager>().PushState<WatchXAdsPopUpState>(offer);
class WatchXAdsPopUpState : public PellmorUIState<WatchXAdsPopUpStateConnector> {
 public:
  static constexpr double CALLBACK_TIME_OUT = 5;  // real seconds; no answer until then is a yes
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
  double waitsUntil_ = 0;  // 0: it waits for no answer
  /// The caller's callback waits in these until the screen below is on top again.
  std::function<void()> callOnClose_, callNextFrame_;
};

}  // namespace States
