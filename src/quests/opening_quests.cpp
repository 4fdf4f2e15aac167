/*
 * Builds the list of quests that open a recipe. A connected world gives one entry that counts its
 * passed quests, and each unlocking quest that exists gives an entry with its own progress.
 * QuestsOfWorld supplies the text of the world's entry.
 */
#include <algorithm>

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"
#include "player/progress/player_quests.h"
#include "ports/craftable.h"
#include "quests/quest_manager.h"
#include "worlds/shop/shop_worlds.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager, Common::Managers::TranslationsManager;

/// Returns a text that asks for quests of the world with that id, by name unless the player is
/// there.
static std::string QuestsOfWorld(const std::string& id) {
  static const std::vector<DownloadWorld> none;
  const auto& worlds = Manager::Contains<ShopWorlds>() ? Manager::Get<ShopWorlds>().All() : none;
  const auto world = std::ranges::find(worlds, id, &DownloadWorld::id);
  // A world missing from the shop's list has no title to fill in, so it gets the same text as the
  // current world.
  if (world == worlds.end() || Manager::Get<SavedWorldManager>().GetCurrentWorld().uniqueId == id)
    return TranslationsManager::GetText("quest.worldQuest", "Complete quests from this world");
  return Common::Utils::FillIn(
      TranslationsManager::GetText("quest.worldQuest.elsewhere", "Complete quests in: {0}"),
      world->Title());
}

std::vector<OpeningQuest> QuestManager::QuestsThatOpen(const Craftable& recipe) {
  const auto& done = PlayerQuests::get();
  std::vector<OpeningQuest> quests;
  if (!recipe.connectedWorldID.empty())
    quests.push_back({QuestsOfWorld(recipe.connectedWorldID),
                      done.GetQuestCountPassedInWorld(recipe.connectedWorldID),
                      recipe.worldQuestNeeded, GetImage(QuestType::PlaceBlocksAny)});
  // Ids without a global quest are skipped: with ids 3 and 8, of which only 3 exists, one entry is
  // added.
  for (int id : recipe.unlockingQuestId)
    if (const Quest* quest = GetQuestId(id))
      quests.push_back({GetQuestDescription(id), done.GetQuestProgress(id), quest->stepsNeeded,
                        GetImageForQuest(id)});
  return quests;
}
