#pragma once

#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "player/progress/quest.h"

/// One of the world's quests, as the drawer shows it.
class QuestElement : public engine::Component {
 public:
  engine::Ref<engine::Text> titleText, progressText, buttonCoinText, coins;
  engine::Ref<engine::Button> claimButton;
  engine::Ref<engine::Image> progressQuestProgress, questTarget;
  // The first is there once the quest is done, the others until then.
  engine::Ref<engine::Object> buttonHolder, progressBarHolder, prize;
  DESCRIBE(QuestElement, engine::Component, titleText, progressText, buttonCoinText, coins,
           claimButton, progressQuestProgress, questTarget, buttonHolder, progressBarHolder, prize)
  REQUIRED(titleText, progressText, buttonCoinText, coins, claimButton, progressQuestProgress,
           questTarget, buttonHolder, progressBarHolder, prize)

  void InitializeWithData(const Quest& data, int progress);
  const Quest& quest() const { return quest_; }
  bool isReadyForClaim() const { return isReadyForClaim_; }
  /// The player asks for the prize.
  engine::Event<> claimed;

  void OnCreated() override;

 private:
  Quest quest_;
  bool isReadyForClaim_ = false;
};
