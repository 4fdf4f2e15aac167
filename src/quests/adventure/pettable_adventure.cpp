/*
 * Gives the player a quest item for taming an animal, then hides the animal. IsFound derives from
 * the quest and the inventory whether this has already happened, so no flag of its own is stored.
 * OnStart uses it to hide a found animal, and OnTamed to refuse a second item.
 */
#include "quests/adventure/pettable_adventure.h"

#include "framework/audio/mixers_manager.h"
#include "player/inventory/player_data.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(PettableAdventure)

using Common::Managers::Manager;
using namespace QuestSystems::Adventure;

/// Whether the player already carries the animal, or has finished its quest.
bool PettableAdventure::IsFound() const {
  // Without a quest manager, or without this quest in it, only the inventory decides.
  const QuestDataItem* quest = Manager::Contains<AdventureQuestManager>()
                                   ? Manager::Get<AdventureQuestManager>().GetQuest(questId)
                                   : nullptr;
  return (quest && quest->questState == EQuestState::afterDone) ||
         PlayerData::get().playerItems.GetResourcesCount(itemidToGive) > 0;
}

void PettableAdventure::OnStart() {
  if (IsFound()) Owner().SetActive(false);
}

/// Stops the animal while the terrain around it isn't loaded.
void PettableAdventure::OnFrame() {
  Pettable::OnFrame();
  using namespace Dunmarl::Standing;
  auto& mob = *Owner().Get<Mob>();
  // Tested in each frame, so the animal moves again as soon as its chunk is there.
  mob.SetEnabled(At(mob.groundPosition() + engine::Up * 0.5f) != Matter::NotLoaded);
}

void PettableAdventure::OnTamed() {
  if (IsFound()) return;
  Gameplay::Audio::MixersManager::Play("pet_tamed");
  RewardBase{ERewardType::ItemReward, itemidToGive, 1}.Grant(nullptr);
  // The item is granted before the quest checks its requirements, so that the check can already
  // count it.
  if (Manager::Contains<AdventureQuestManager>())
    if (QuestDataItem* quest = Manager::Get<AdventureQuestManager>().GetQuest(questId))
      quest->CheckRequirements();
  // Until the delay is over the animal is still active, but the item in the bag makes IsFound
  // true, and taming it again has no effect.
  StartRoutine(VanishIntoInventory());
}

engine::Routine PettableAdventure::VanishIntoInventory() {
  co_await engine::Seconds(0.8f);  // leaves the player time to see the hearts
  Owner().SetActive(false);
}
