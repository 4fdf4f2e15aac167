#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "minigames/fishing/fish_catched_stats.h"
#include "minigames/fishing/player_fishing_controller.h"
#include "screens/popups/picture_notification.h"
#include "screens/widgets/simple_repeat_button.h"
#include "screens/widgets/ui_pulsing_effect.h"

/// Announces a first catch or a weight record. Pressing it ends fishing and opens the fish
/// collection.
class FishingNotification : public PictureNotification {
 public:
  engine::Ref<engine::Button> button;
  DESCRIBE(FishingNotification, PictureNotification, button)
  REQUIRED(button)

  void OnCreated() override;
};

namespace States {

struct FishingStateStartParameter : StartParameter {
  engine::vec3 water{0};  // the world position where the fishing float lands
};

class FishingStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  /// The button that throws, strikes and fights. It covers the screen, and Space presses it, too.
  engine::Ref<GameUI::SimpleRepeatButton> fightFishingButton;
  engine::Ref<TranslateText> fishingButtonText, fishingStateText;
  engine::Ref<UIPulsingEffect> pullPulse;
  // The fight's widgets. The two handles are moved along the track by their anchors.
  engine::Ref<engine::Object> miniGamePanel;
  engine::Ref<engine::Area> miniGameRodHandle, miniGameFishHandle;
  engine::Ref<engine::Image> miniGameRodHandleImage, miniGameFishIcon, progress;
  engine::Color RodNearColor, RodFarColor;
  engine::Ref<FishCatchedStats> fishCatchedStats;
  engine::Ref<FishingNotification> notification;
  engine::Ref<engine::Object> tutorialContent;
  engine::Ref<TranslateText> tutorialText;
  DESCRIBE(FishingStateConnector, UIConnector, returnButton, fightFishingButton, fishingButtonText,
           fishingStateText, pullPulse, miniGamePanel, miniGameRodHandle, miniGameFishHandle,
           miniGameRodHandleImage, miniGameFishIcon, progress, RodNearColor, RodFarColor,
           fishCatchedStats, notification, tutorialContent, tutorialText)
  REQUIRED(returnButton, fightFishingButton, fishingButtonText, fishingStateText, pullPulse,
           miniGamePanel, miniGameRodHandle, miniGameFishHandle, miniGameRodHandleImage,
           miniGameFishIcon, progress, fishCatchedStats, notification, tutorialContent,
           tutorialText)
};

/// The fishing screen, over the running world. One button strikes, fights and throws again.
class FishingState : public PellmorUIState<FishingStateConnector> {
 public:
  std::string angler = "fishing/angler";  // a template with a PlayerFishingController
  DESCRIBE(FishingState, PellmorUIState<FishingStateConnector>, angler)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_FISHING};
  }
  World world() const override { return {.goesOn = true, .drawn = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  void FreezeState() override;
  void OnReturn();
  void ShowFishNotification(std::string text, std::shared_ptr<engine::Sprite> icon);

 private:
  /// The steps of the fishing tutorial. The value of each is the number of its text.
  enum class Lesson { None, Hello, Strike, ExplainBar, AskToHold, Fight, Caught, MoreFish };

  void AnnounceCatch();
  engine::Routine ShowPopupAfterTutorial();
  /// Advances the fishing tutorial. Returns true if the game must stand still while the player
  /// reads.
  bool Teach(bool pressed);
  void ShowLesson();
  void ShowStatus();
  void ShowFight(const BarFight& fight);
  /// False once fishing must end: the player is dead, is too far from the float, or has to fight
  /// monsters.
  bool CanStay() const;

  engine::Ref<PlayerFishingController> body_;
  std::shared_ptr<engine::Sprite> unknownFish_;
  bool held_ = false;
  float pressCooldown_ = 0;  // seconds for which presses are ignored after a catch
  bool catchShown_ = false;  // true while the catch panel is shown
  Lesson lesson_ = Lesson::None;
};

}  // namespace States
