#include "framework/config/translations_manager.h"
#include "player/progress/player_quests.h"
#include "ports/craftable.h"
#include "quests/quest_manager.h"

std::vector<OpeningQuest> QuestManager::QuestsThatOpen(const Craftable& recipe) {
  const auto& done = PlayerQuests::get();
  std::vector<OpeningQuest> quests;
  if (!recipe.connectedWorldID.empty())
    quests.push_back({Common::Managers::TranslationsManager::GetText(
                          "quest.worldQuest", "Complete quests from this world"),
                      done.GetQuestCountPassedInWorld(recipe.connectedWorldID),
                      recipe.worldQuestNeeded, GetImage(QuestType::PlaceBlocksAny)});
  for (int id : recipe.unlockingQuestId)
    if (const Quest* quest = GetQuestId(id))
      quests.push_back({GetQuestDescription(id), done.GetQuestProgress(id), quest->stepsNeeded,
                        GetImageForQuest(id)});
  return quests;
}
