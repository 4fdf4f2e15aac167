#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/states/pellmor_ui_state.h"
#include "gifts/daily_rewards_manager.h"
#include "screens/play/visits.h"

/// The tile of one day in the calendar of daily rewards.
class DailyRewardsItem : public engine::Component {
 public:
  engine::Ref<engine::Image> paper, lidPaper;  // the box and its lid, tinted in the day's colour
  engine::Ref<engine::Object> selectedOk;      // the tick on a reward that was taken
  engine::Ref<engine::Object> glow;            // shown behind the box that can be opened today
  engine::Ref<engine::Text> dayText, contentText;
  engine::Ref<engine::Image> contentSprite;
  DESCRIBE(DailyRewardsItem, engine::Component, paper, lidPaper, selectedOk, glow, dayText,
           contentText, contentSprite)
  REQUIRED(paper, lidPaper, selectedOk, glow, dayText, contentText, contentSprite)
};

namespace States {

class DailyRewardsStateConnector : public UIConnector {
 public:
  engine::Ref<DailyRewardsItem> dayTile;  // an inactive tile, copied for each day
  engine::Ref<engine::Object> days;
  engine::Ref<engine::Button> claimButton;
  DESCRIBE(DailyRewardsStateConnector, UIConnector, dayTile, days, claimButton)
  REQUIRED(dayTile, days, claimButton)
};

/// The calendar of daily rewards. A press opens today's box; then the reward flies to its place on
/// the screen, and the calendar closes by itself.
class DailyRewardsState : public PellmorUIState<DailyRewardsStateConnector>, public Visitor {
 public:
  /// The icon of each DailyRewards kind, beginning with kind 1.
  std::vector<std::shared_ptr<engine::Sprite>> rewardsSprites;
  std::vector<engine::Color> boxColors;  // the colour of each day's box; the list repeats
  DESCRIBE(DailyRewardsState, PellmorUIState<DailyRewardsStateConnector>, rewardsSprites, boxColors)
  REQUIRED(rewardsSprites, boxColors)

  bool hasBackground() const override { return false; }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  /// True if the calendar should open by itself now: once a day while a reward waits, but not for a
  /// new player or right after the "What's new" popup.
  bool WantsToOpen(Moment moment) override;

 private:
  void ShowDays();
  void AddDay(const DailyRewardsManager::RewardConfig& box);
  void Claim();
  engine::Routine Open(Gifts gifts);

  engine::Ref<DailyRewardsItem> today_;
  std::int64_t shownOn_ = 0;  // the calendar day for which the tiles were made
  bool opening_ = false;      // true while today's box plays its opening animation
};

}  // namespace States
