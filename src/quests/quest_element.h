#pragma once

#include <functional>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "player/progress/quest.h"

/// A row of the quest drawer: it shows one world quest, its progress and its prize.
class QuestElement : public engine::Component {
 public:
  engine::Ref<engine::Text> titleText, progressText, buttonCoinText, coins;
  engine::Ref<engine::Button> claimButton;
  engine::Ref<engine::Image> progressQuestProgress, questTarget;
  // `buttonHolder` is shown once the quest is done; `progressBarHolder` and `prize` until then.
  engine::Ref<engine::Object> buttonHolder, progressBarHolder, prize;
  DESCRIBE(QuestElement, engine::Component, titleText, progressText, buttonCoinText, coins,
           claimButton, progressQuestProgress, questTarget, buttonHolder, progressBarHolder, prize)
  REQUIRED(titleText, progressText, buttonCoinText, coins, claimButton, progressQuestProgress,
           questTarget, buttonHolder, progressBarHolder, prize)

  void InitializeWithData(const Quest& data, int progress);
  const Quest& quest() const { return quest_; }
  bool isReadyForClaim() const { return isReadyForClaim_; }
  /// Raised when the player presses the claim button.
  engine::Event<> claimed;

  void OnCreated() override;

 private:
  Quest quest_;
  bool isReadyForClaim_ = false;
};
