/*
 * Loads recipes and resources, turns the names in their costs into ids, and ties them to the
 * blocks of the loaded world. The constructor and `AddCraftableList` register files through `Add`,
 * then `Sort` rebuilds the list and its costs. `Init` comes last, as it needs the block table: it
 * drops recipes without a block and fills the tables for block lookups and drops. The lists and
 * maps hold plain pointers into the loaded files, so those files must stay loaded and their
 * vectors must not grow or shrink.
 */
#include "crafting/craftable_list.h"

#include <algorithm>

#include "common/scene/misc.h"
#include "engine/core/log.h"
#include "framework/config/translations_manager.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

using Dunmarl::Engine, Dunmarl::Voxel;

namespace {
// Works for maps of pointers: a missing key gives null and inserts nothing.
template <class Map>
auto Find(const Map& map, int id) -> typename Map::mapped_type {
  auto found = map.find(id);
  return found == map.end() ? nullptr : found->second;
}
}  // namespace

std::string ResourceSpawn::Title() const {
  return Common::Managers::TranslationsManager::GetText(
      "resource." + Common::Utils::Misc::CustomNameToKey(name), name);
}

CraftableList::CraftableList(std::string_view recipes, std::string_view resources)
    : recipeFiles_(engine::LoadAll<RecipeFile>(recipes)),
      resourceFiles_(engine::LoadAll<ResourceFile>(resources)) {
  for (const auto& file : resourceFiles_)
    for (ResourceSpawn& resource : file->resource) {
      // This searches the list that the loop is still filling, so the first resource with an id is
      // kept and later ones are left out. The resources must be complete before `Sort`, which
      // looks up costs among them.
      if (GetResourceDefinition(resource.id))
        engine::Log::Error("Two resources have the id ", resource.id);
      else
        resourcesList_.push_back(&resource);
    }
  for (const auto& file : recipeFiles_) Add(*file);
  Sort();
}

void CraftableList::Add(RecipeFile& file) {
  int id = file.firstId;
  for (Craftable& recipe : file.recipe) {
    // The number advances before the test for an empty name, so a removed recipe still uses up its
    // id. With a `firstId` of 80, an empty second entry leaves the third at 82.
    recipe.id = id++;
    recipe.recipeCategory = file.recipeCategory;
    recipe.isListedFirst = file.isListedFirst;
    if (recipe.name.empty()) continue;
    // `emplace` doesn't overwrite, so the recipe registered first keeps a disputed id.
    if (!craftableId_.emplace(recipe.id, &recipe).second)
      engine::Log::Error("Two recipes have the id ", recipe.id, ": see ", file.path);
  }
}

void CraftableList::Sort() {
  craftableList_.clear();
  // The map iterates by ascending id, which gives the list its order.
  for (const auto& [id, recipe] : craftableId_) craftableList_.push_back(recipe);
  // Needs a second loop, because a recipe may cost another one that comes later in the list.
  for (Craftable* recipe : craftableList_) FindCosts(*recipe);
}

void CraftableList::AddCraftableList(const std::string& folder) {
  // `extraFolder_` starts empty, so a first call without a folder also ends here.
  if (folder == extraFolder_) return;
  for (const auto& file : extraFiles_[extraFolder_])
    for (const Craftable& recipe : file->recipe) craftableId_.erase(recipe.id);
  extraFolder_ = folder;
  auto& files = extraFiles_[folder];  // the files stay loaded, because recipes may still be in use
  // An empty name only removes the previous extras. A folder used before is taken from
  // `extraFiles_`, and `Add` gives its recipes the same ids again.
  if (files.empty() && !folder.empty()) files = engine::LoadAll<RecipeFile>(folder);
  for (const auto& file : files) Add(*file);
  Sort();
}

void CraftableList::FindCosts(Craftable& recipe) const {
  // Costs are worked out anew on each `Sort`, so the old entries must go or they would pile up.
  recipe.requiredResourcesToCraft.clear();
  recipe.requiredCraftableToCraft.clear();
  for (const auto& [number, name] : recipe.cost) {
    const int count = static_cast<int>(number);
    auto resource = std::ranges::find(resourcesList_, name, &ResourceSpawn::name);
    auto craftable = std::ranges::find(craftableList_, name, &Craftable::name);
    // Resources come first, so one wins over a recipe of the same name. For "1 Iron, 1 Torch",
    // Iron can be found here and Torch among the recipes.
    if (resource != resourcesList_.end())
      recipe.requiredResourcesToCraft.push_back({(*resource)->id, count});
    else if (craftable != craftableList_.end())
      recipe.requiredCraftableToCraft.push_back({(*craftable)->id, count});
    else
      engine::Log::Error("There is no \"", name, "\" to make \"", recipe.name, "\" of");
  }
}

void CraftableList::Init() {
  if (Engine::Blocks.empty() || !Engine::Blocks[0]) return;  // no world is loaded
  std::map<std::string, int> blocks;
  // The first block with a name keeps it, as `emplace` ignores repeats.
  for (const Voxel* block : Engine::Blocks)
    if (block->index != 0) blocks.emplace(block->VName, block->index);

  using Kind = Craftable::type;
  blockToCraftable_.clear();
  // The predicate does more than choose what to erase: it also links each recipe that it keeps to
  // its block.
  std::erase_if(craftableList_, [&](Craftable* recipe) {
    if (recipe->craftableType != Kind::Block && recipe->craftableType != Kind::Mob) return false;
    const auto block = blocks.find(recipe->name);
    recipe->blockId = block == blocks.end() ? -1 : block->second;
    if (recipe->blockId >= 0) {
      Engine::Blocks[recipe->blockId]->blockCategory = Dunmarl::Category::craftable;
      blockToCraftable_[recipe->blockId] = recipe;
      return false;
    }
    if (recipe->craftableType == Kind::Block)
      engine::Log::Error("There is a recipe for the block \"", recipe->name,
                         "\", which doesn't exist");
    // Removed from the map as well, so that `GetCraftable` no longer finds it and the next `Sort`
    // doesn't bring it back.
    craftableId_.erase(recipe->id);
    return true;
  });
  // Other forms of a block take over the recipe of the block that they are placed as. This has to
  // follow the loop above, which makes the direct links that it looks up.
  for (const Voxel* block : Engine::Blocks)
    if (auto* behaviour = block->Owner().Get<Dunmarl::VoxelEvents>())
      if (Craftable* recipe = Find(blockToCraftable_, behaviour->PlacedAs(block->index)))
        blockToCraftable_[block->index] = recipe;
  FindDrops(blocks);
}

// Turns the resources' lists of blocks around into a list of drops for each block, in the order of
// `resourcesList_`.
void CraftableList::FindDrops(const std::map<std::string, int>& blocks) {
  spawnForChecking_.clear();
  for (const ResourceSpawn* resource : resourcesList_)
    for (const auto& [probability, name] : resource->from) {
      if (auto block = blocks.find(name); block != blocks.end())
        spawnForChecking_[block->second].push_back({resource->id, probability});
      else
        engine::Log::Error(resource->name, " falls out of \"", name, "\", which doesn't exist");
    }
}

Craftable* CraftableList::GetCraftable(int id) const { return Find(craftableId_, id); }
Craftable* CraftableList::GetCraftableFromBlock(int block) const {
  return Find(blockToCraftable_, block);
}

Craftable* CraftableList::GetWeaponById(int weaponId) const {
  for (Craftable* recipe : craftableList_)
    if (recipe->craftableType == Craftable::type::Weapon && recipe->weaponId == weaponId)
      return recipe;
  return nullptr;
}

const ResourceSpawn* CraftableList::GetResourceDefinition(int id) const {
  auto found = std::ranges::find(resourcesList_, id, &ResourceSpawn::id);
  return found == resourcesList_.end() ? nullptr : *found;
}

int CraftableList::GetResourceToSpawn(int block) const {
  const auto drops = spawnForChecking_.find(block);
  if (drops == spawnForChecking_.end()) return -1;
  // One roll serves all drops of the block, each taking a slice of the range. With drops of 0.08
  // and 0.05, a roll of 0.1 falls to 0.02 after the first and to -0.03 after the second, which is
  // returned. From 0.13 upwards nothing drops.
  float roll = engine::Random::Range(0.0f, 1.0f);
  for (const auto& [resource, probability] : drops->second)
    if ((roll -= probability) < 0) return resource;
  return -1;
}
