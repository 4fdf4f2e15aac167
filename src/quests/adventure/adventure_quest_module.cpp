/*
 * Turns flat settings into a list of quest definitions. The constructor registers default values
 * under per-slot keys, and DownloadedQuests builds the same keys again to read whatever the
 * settings hold at that moment, so nothing is cached here.
 */
#include "quests/adventure/adventure_quest_module.h"

namespace Common::Managers {

using QuestSystems::Adventure::ERewardType;
using QuestSystems::Adventure::QuestDataItem;

REGISTER_MODULE(AdventureQuestModule)

namespace {
// Slot 3 and "name" give "quest.adv.3.name". Declaring and reading both build their keys here, so
// they can't drift apart.
std::string SlotKey(int slot, const char* what) {
  return "quest.adv." + std::to_string(slot) + "." + what;
}
}  // namespace

AdventureQuestModule::AdventureQuestModule() {
  for (int slot = 0; slot < DeclaredSlots; ++slot) {
    Declare(SlotKey(slot, "enabled"), false);
    Declare(SlotKey(slot, "name"), "");
    Declare(SlotKey(slot, "id"), -1);
    Declare(SlotKey(slot, "requirementId"), -1);
    Declare(SlotKey(slot, "requirementQty"), 0);
    Declare(SlotKey(slot, "rewardType"), 0);
    Declare(SlotKey(slot, "rewardQty"), 0);
    Declare(SlotKey(slot, "rewardItemId"), 0);
  }
}

std::vector<QuestDataItem> AdventureQuestModule::DownloadedQuests() const {
  std::vector<QuestDataItem> quests;
  // Reads more slots than the constructor declares. For slots 15 to 34 the fallbacks passed to
  // GetString and GetInt stand in for declared defaults.
  for (int slot = 0; slot < Slots; ++slot) {
    auto name = settings().GetString(SlotKey(slot, "name"), "");
    // An empty name marks an unused slot. Gaps are allowed: if only slots 0 and 2 have names, the
    // list has two quests with the ids 0 and 2, so an index in the list is not an id.
    if (name.empty()) continue;
    auto number = [&](const char* what) { return settings().GetInt(SlotKey(slot, what), 0); };
    QuestDataItem& quest = quests.emplace_back();
    quest.questId = slot;
    quest.questName = std::move(name);
    quest.requirement = {number("requirementId"), number("requirementQty")};
    quest.reward = {ERewardType(number("rewardType")), number("rewardItemId"), number("rewardQty")};
  }
  return quests;
}

}  // namespace Common::Managers
