/*
 * Moves a quest through its states and exchanges items with the player's inventory. After a
 * dialogue, UpdateState starts a new quest, or recounts the required resource through
 * CheckRequirements and lets GrantReward pay out. An item marker within a dialogue goes to
 * GivePlayeritem instead. Both paths can reach RewardBase::InformPlayer, whose flag keeps a reward
 * from being announced twice.
 */
#include "quests/adventure/quest_data_item.h"

#include "common/scene/misc.h"
#include "crafting/crafting_manager.h"
#include "engine/core/log.h"
#include "player/inventory/player_data.h"
#include "quests/adventure/adventure_words.h"
#include "screens/popups/toast_manager.h"

namespace QuestSystems::Adventure {

using Common::Managers::Manager;
using enum EQuestState;

namespace {
void ShowToast(const std::string& text, float seconds) {
  if (Manager::Contains<ToastManager>()) Manager::Get<ToastManager>().ShowToast(text, seconds);
}
}  // namespace

// The result is an index into `byProgress` in CheckRequirements. With a quantity of 5, a count of
// 0 gives 0, 3 gives 1, and 5 or more gives 2.
int RequirementBase::CheckProgress() const {
  const int count = PlayerData::get().playerItems.GetResourcesCount(requirementItemId);
  return count <= 0 ? 0 : count < requirementQty ? 1 : 2;
}

std::string RewardBase::NameOf(int id) {
  if (!Manager::Contains<CraftingManager>()) return "";
  const auto* resource = Manager::Get<CraftingManager>().GetResourceDefinition(id);
  return resource ? resource->Title() : "";
}

void RewardBase::Grant(const RequirementBase* requirement) {
  PlayerItems& items = PlayerData::get().playerItems;
  if (requirement) items.AddResource(requirement->requirementItemId, -requirement->requirementQty);
  items.AddResource(rewardId, rewardCount);
  InformPlayer();
}

void RewardBase::InformPlayer(int itemOverride) {
  if (std::exchange(playerInformedOfReward, true)) return;
  const int item = itemOverride >= 0 ? itemOverride : rewardId;
  std::string text = AdventureWords::Get("quest.received", "Received {0} (x{1})");
  // Replaces the first occurrence of each mark, which is 3 characters long. The name Clay and a
  // count of 2 give "Received Clay (x2)".
  for (const auto& [mark, value] :
       {std::pair("{0}", NameOf(item)), std::pair("{1}", std::to_string(rewardCount))})
    if (auto at = text.find(mark); at != text.npos) text.replace(at, 3, value);
  ShowToast(text, 4);
}

void QuestDataItem::ForceNewState() { questState = Common::Utils::Misc::IncrementEnum(questState); }

std::string QuestDataItem::ToString() const {
  return engine::Join("questId: ", questId, "(", questName,
                      "), current state: ", engine::NameOf(questState), ", maxSteps: ", maxSteps,
                      "\nReward: [type:", engine::NameOf(reward.rewardType),
                      ", id:", reward.rewardId, ", cty:", reward.rewardCount,
                      " ], Requirements: [type:gatherItems, id:", requirement.requirementItemId,
                      ", qty:", requirement.requirementQty, " ]");
}

void QuestDataItem::Edit(const QuestDataItem& definition) {
  QuestDataItem edited = definition;
  edited.questState = questState;
  *this = std::move(edited);
}

void QuestDataItem::CheckRequirements() {
  // This relies on the order of EQuestState. Within the range the state can also fall back, from
  // `done` to `notDone`, if the player has spent the resource.
  if (questState < started || questState > done) return;
  constexpr EQuestState byProgress[] = {notDone, partiallyDone, done};
  questState = byProgress[requirement.CheckProgress()];
}

void QuestDataItem::UpdateState() {
  if (QuestIsNonQuestable()) return SetState(afterDone);
  // A new quest stops here even if the player already carries enough, so its reward has to wait
  // for a later dialogue.
  if (questState == notStarted) return SetState(started);
  CheckRequirements();
  GrantReward();
}

void QuestDataItem::GrantReward() {
  if (questState != done) return;
  reward.Grant(&requirement);
  questState = afterDone;
  ShowToast(AdventureWords::Get(GenerateEndDescriptionTranslationKey(), "Quest done!"), 2);
}

void QuestDataItem::ShowNewQuestToast() const {
  if (!QuestIsNonQuestable())
    ShowToast(AdventureWords::Get("quest.newQuest", "You have got a new quest!"), 2);
}

void QuestDataItem::GivePlayeritem(int item) {
  // The temporary reward starts with an unset flag, so its toast is shown each time. The other
  // branch sets the quest's own flag, so the later Grant adds the reward without a second toast.
  if (QuestIsNonQuestable())
    RewardBase{ERewardType::ItemReward, item, 1}.Grant(nullptr);
  else if (CheckRequirements(); questState == done)
    reward.InformPlayer(item);
}

}  // namespace QuestSystems::Adventure
