/*
 * Collects the quests that open a recipe together with the player's progress. A recipe tied to a
 * world gets one entry for that world's quests, placed first; its own quests follow in the order
 * of their ids in the recipe.
 */
#include "crafting/panels/opening_quests.h"

#include "framework/config/translations_manager.h"
#include "quests/player_quests.h"
#include "quests/quest_manager.h"

std::vector<OpeningQuest> QuestsThatOpen(const Craftable& recipe) {
  auto& manager = Common::Managers::Manager::Get<QuestManager>();
  const auto& done = PlayerQuests::get();
  std::vector<OpeningQuest> quests;
  if (!recipe.connectedWorldID.empty())
    quests.push_back({Common::Managers::TranslationsManager::GetText(
                          "quest.worldQuest", "Complete quests from this world"),
                      done.GetQuestCountPassedInWorld(recipe.connectedWorldID),
                      recipe.worldQuestNeeded, manager.GetImage(QuestType::PlaceBlocksAny)});
  // Ids that the manager doesn't find are skipped, so the result can be empty.
  for (int id : recipe.unlockingQuestId)
    if (const Quest* quest = manager.GetQuestId(id))
      quests.push_back({manager.GetQuestDescription(id), done.GetQuestProgress(id),
                        quest->stepsNeeded, manager.GetImageForQuest(id)});
  return quests;
}
