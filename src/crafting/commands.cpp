// Test-script commands and developer buttons for the player's resources and crafted items.
#include "crafting/crafting_manager.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "player/inventory/player_data.h"

namespace {
using Common::Managers::Manager;
using engine::Words;

CraftingManager& Crafting() { return Manager::Get<CraftingManager>(); }
PlayerItems& Items() { return PlayerData::get().playerItems; }

// An unknown name throws, so that a misspelt item in a script isn't mistaken for one that the
// player has none of.
const Craftable& RecipeFor(const std::string& name) {
  const auto& recipes = Crafting().GetCraftableList();
  auto recipe = std::ranges::find(recipes, name, &Craftable::name);
  if (recipe == recipes.end()) throw std::runtime_error("there is no recipe for " + name);
  return **recipe;
}

const engine::Command commands[] = {
    {"have",
     "NAME [COUNT]: tells how many of an item, such as Wood or Chair, the player has, or adds "
     "COUNT",
     [](const Words& words) -> std::string {
       const std::string name = words[0];
       // Without COUNT this is 0, which selects the query: `have Wood` answers with the number,
       // while `have Wood 5` adds five and answers with an empty text.
       const int added = static_cast<int>(words.NumberOr(1, 0));
       // Resources are searched first, so a name that a resource and a recipe share means the
       // resource. RecipeFor throws if neither has it.
       for (const auto& [id, count] : Crafting().GetResourcesList(false))
         if (Crafting().GetResourceDefinition(id)->name == name) {
           if (added) Items().AddResource(id, added);
           return added ? "" : std::to_string(Items().GetResourcesCount(id));
         }
       const int id = RecipeFor(name).id;
       if (added) Items().AddCraftable(id, added);
       return added ? "" : std::to_string(Items().GetCraftableCount(id));
     }},
    {"craft", "NAME: crafts one item if possible; tells true or false",
     [](const Words& words) -> std::string {
       // All the words together form the name, so it may contain spaces. `have` can't do that,
       // because its second word is the COUNT.
       return Items().Craft(RecipeFor(words.Join(0, words.Count())).id) ? "true" : "false";
     }},
};

void AddResources() {
  for (const auto& [id, count] : Crafting().GetResourcesList(false)) Items().AddResource(id, 1000);
}
// Both buttons get this check, since their actions reach for the CraftingManager.
bool HasCrafting() { return Manager::Contains<CraftingManager>(); }

// Each press adds the resources and items again, but sets the quests to the same final progress.
// Recipes with a negative `blockId` get no items.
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
