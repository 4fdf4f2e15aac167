/*
 * Fills a drawer row from a quest and its progress, and passes presses of the claim button on as
 * an event. InitializeWithData can be called repeatedly on one row; it compares the new data with
 * the last to decide what to refresh.
 */
#include "quests/quest_element.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "quests/quest_manager.h"
#include "quests/quest_texts.h"

REGISTER_COMPONENT(QuestElement)

void QuestElement::OnCreated() {
  claimButton->clicked.Add(*this, [this] { claimed(); });
}

void QuestElement::InitializeWithData(const Quest& data, int progress) {
  // Must be worked out before quest_ is overwritten.
  const bool isOther = data.id != quest_.id || data.world != quest_.world;
  quest_ = data;
  auto& quests = Common::Managers::Manager::Get<QuestManager>();
  titleText->text = QuestTexts::GetQuestDescription(data.type, data.stepsNeeded);
  if (auto target = QuestManager::GetTargetName(data); !target.empty())
    titleText->text += "\n<size=20><color=#5A6B95>" + target + "</color></size>";
  coins->text = buttonCoinText->text = std::to_string(quests.PrizeOf(data));
  // With 7 of 5 steps the text reads 140%, while the bar stops at full.
  const float fraction = static_cast<float>(progress) / static_cast<float>(data.stepsNeeded);
  progressText->text =
      engine::Join(progress, "/", data.stepsNeeded, " (", engine::RoundToInt(fraction * 100), "%)");
  progressQuestProgress->fillAmount = std::min(fraction, 1.0f);
  if (isOther) questTarget->sprite = quests.GetImageFor(data);

  const bool ready = progress >= data.stepsNeeded;
  buttonHolder->SetActive(ready);
  progressBarHolder->SetActive(!ready);
  prize->SetActive(!ready);
  // The row bumps when its readiness or its quest changes, not on ordinary progress.
  if (auto* animator = Owner().Get<engine::Animator>(); ready != isReadyForClaim_ || isOther)
    if (animator) animator->SetTrigger("Bump");
  isReadyForClaim_ = ready;
}
