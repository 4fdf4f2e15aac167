#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/daily_rewards_manager.h"
#include "screens/play/visits.h"

/// One day's box.
class DailyRewardsItem : public engine::Component {
 public:
  engine::Ref<engine::Image> paper, lidPaper;  // the box
  engine::Ref<engine::Object> selectedOk;      // the player has it
  engine::Ref<engine::Object> glow;            // behind today's
  engine::Ref<engine::Text> dayText, contentText;
  engine::Ref<engine::Image> contentSprite;
  DESCRIBE(DailyRewardsItem, engine::Component, paper, lidPaper, selectedOk, glow, dayText,
           contentText, contentSprite)
  REQUIRED(paper, lidPaper, selectedOk, glow, dayText, contentText, contentSprite)
};

namespace States {

class DailyRewardsStateConnector : public UIConnector {
 public:
  engine::Ref<DailyRewardsItem> dayTile;  // switched off in the view, and copied
  engine::Ref<engine::Object> days;
  engine::Ref<engine::Button> claimButton;
  DESCRIBE(DailyRewardsStateConnector, UIConnector, dayTile, days, claimButton)
  REQUIRED(dayTile, days, claimButton)
};

/// The gifts of the days in a row. Today's box opens with a press; what was in it flies to where it
/// belongs while the screen closes by itself.
class DailyRewardsState : public PellmorUIState<DailyRewardsStateConnector>, public Visitor {
 public:
  std::vector<std::shared_ptr<engine::Sprite>> rewardsSprites;  // by the kind of gift, from 1
  std::vector<engine::Color> boxColors;                         // of the days, again and again
  DESCRIBE(DailyRewardsState, PellmorUIState<DailyRewardsStateConnector>, rewardsSprites, boxColors)
  REQUIRED(rewardsSprites, boxColors)

  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  /// Once a day, and not right after the news: two screens in a row are enough.
  bool WantsToOpen(Moment moment) override;

 private:
  void ShowDays();
  void AddDay(const DailyRewardsManager::RewardConfig& box);
  void Claim();
  engine::Routine Open(Gifts gifts);

  engine::Ref<DailyRewardsItem> today_;
  std::int64_t shownOn_ = 0;  // the day
  bool opening_ = false;      // today's box
};

}  // namespace States
