// What a walkthrough, and a developer, can do with what the player owns.
#include "crafting/crafting_manager.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "player/inventory/player_data.h"

namespace {
using Common::Managers::Manager;
using engine::Words;

CraftingManager& Crafting() { return Manager::Get<CraftingManager>(); }
PlayerItems& Items() { return PlayerData::get().playerItems; }

const Craftable& RecipeFor(const std::string& name) {
  const auto& recipes = Crafting().GetCraftableList();
  auto recipe = std::ranges::find(recipes, name, &Craftable::name);
  if (recipe == recipes.end()) throw std::runtime_error("there is no recipe for " + name);
  return **recipe;
}

const engine::Command commands[] = {
    {"have", "THING [COUNT]: how many the player has, such as Wood or Chair; or gives him so many",
     [](const Words& words) -> std::string {
       const std::string name = words[0];
       const int given = static_cast<int>(words.NumberOr(1, 0));
       for (const auto& [id, count] : Crafting().GetResourcesList(false))
         if (Crafting().GetResourceDefinition(id)->name == name) {
           if (given) Items().AddResource(id, given);
           return given ? "" : std::to_string(Items().GetResourcesCount(id));
         }
       const int id = RecipeFor(name).id;
       if (given) Items().AddCraftable(id, given);
       return given ? "" : std::to_string(Items().GetCraftableCount(id));
     }},
    {"craft", "THING: makes one, if the player can; tells whether he could",
     [](const Words& words) -> std::string {
       return Items().Craft(RecipeFor(words.Join(0, words.Count())).id) ? "true" : "false";
     }},
};

void AddResources() {
  for (const auto& [id, count] : Crafting().GetResourcesList(false)) Items().AddResource(id, 1000);
}
bool HasCrafting() { return Manager::Contains<CraftingManager>(); }

void UnlockCrafting() {
  AddResources();
  for (const Craftable* recipe : Crafting().GetCraftableList())
    if (recipe->blockId >= 0) Items().AddCraftable(recipe->id, 99);
  const auto global = QuestList::Global();
  for (const Quest& quest : global->quests)
    PlayerQuests::get().SetQuestProgress(quest, quest.stepsNeeded);
}

const States::DevButton unlock{70, [] { return "Unlock crafting"; }, UnlockCrafting, HasCrafting,
                               [] { return "Unlocked"; }};
const States::DevButton resources{100, [] { return "Add resources"; }, AddResources, HasCrafting,
                                  [] { return "Added"; }};
}  // namespace
