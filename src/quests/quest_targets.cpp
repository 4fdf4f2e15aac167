#include "quests/quest_targets.h"

#include <algorithm>
#include <limits>

#include "crafting/crafting_manager.h"
#include "crafting/panels/blueprint_unlocks.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/inhabitants.h"
#include "player/dressup/dressup_clothing_item.h"
#include "player/inventory/blocks_controller.h"
#include "player/inventory/player_data.h"
#include "player/movement/mountable.h"
#include "player/progress/progress_manager.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

using Common::Managers::Manager;

namespace {
/// Returns the blocks that the player can place without unlocking them first.
std::vector<int> PlaceableBlocks() {
  using Dunmarl::Category;
  std::vector<int> ids;
  const BlocksController blocks;
  for (Category category :
       {Category::basic, Category::organic, Category::custom, Category::furniture}) {
    const auto& voxels = blocks.GetVoxelsForCategory(category);
    for (int index = 0; index < std::ssize(voxels); ++index)
      if (blocks.AdsToUnlock(category, index) == 0) ids.push_back(voxels[index]->index);
  }
  return ids;
}

/// Whether the loaded world has a block that drops the resource with at least this probability. A
/// quest for a rarer one would take too long.
bool CanBeGathered(int resource, float minProbability) {
  const ResourceSpawn* definition = Manager::Get<CraftingManager>().GetResourceDefinition(resource);
  return definition && !definition->isSeldom &&
         !std::ranges::count(definition->missingIn,
                             Dunmarl::WorldFolders::get().GetCurrentLandscape()) &&
         std::ranges::any_of(definition->from, [minProbability](const Amount& block) {
           return block.number >= minProbability;
         });
}

std::vector<int> GatherableResources() {
  auto ids = Manager::Get<CraftingManager>().ResourceIds();
  std::erase_if(ids, [](int id) { return !CanBeGathered(id, 0.25f); });
  return ids;
}

/// Whether the player can craft the recipe and gather or craft all its ingredients. `depth` limits
/// the search, because recipes can need each other.
bool CanBeMade(const Craftable& recipe, int depth = 4) {
  const CraftableStatus status = recipe.status();
  if (status != CraftableStatus::Craftable && status != CraftableStatus::NoResources) return false;
  auto& crafting = Manager::Get<CraftingManager>();
  return std::ranges::all_of(
             recipe.requiredResourcesToCraft,
             [](const Resource& ingredient) { return CanBeGathered(ingredient.id, 0.05f); }) &&
         std::ranges::all_of(recipe.requiredCraftableToCraft, [&](const Resource& ingredient) {
           const Craftable* needed = crafting.GetCraftable(ingredient.id);
           return needed && depth > 0 && CanBeMade(*needed, depth - 1);
         });
}

/// Whether the recipe needs no tickets first. Only those of buildings can need them.
bool NeedsNoTickets(const Craftable& recipe) {
  return recipe.recipeCategory != Craftable::RecipeCategory::BLUEPRINT ||
         BlueprintUnlocks::get().IsUnlocked(recipe.id);
}

/// Returns false for a boat if the loaded world has no open water.
bool IsUsable(const Craftable& recipe) {
  return QuestTargets::LandHas(QuestKind::Need::Water) || !recipe.IsOneOf({"Boat"});
}

std::vector<int> CraftableItems() {
  std::vector<int> ids;
  for (const Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList())
    if (NeedsNoTickets(*recipe) && recipe->ShouldBeActive() && recipe->MayHaveMore() &&
        CanBeMade(*recipe) && IsUsable(*recipe))
      ids.push_back(recipe->id);
  return ids;
}
}  // namespace

std::vector<int> QuestTargets::InReach(ParameterType kind) {
  if (kind == ParameterType::Block) return PlaceableBlocks();
  if (!Manager::Contains<CraftingManager>()) return {};
  if (kind == ParameterType::Resource) return GatherableResources();
  if (kind == ParameterType::Craftable) return CraftableItems();
  return {};
}

void QuestTargets::KeepSuiting(const QuestKind& kind, std::vector<int>& craftables) {
  std::erase_if(craftables, [&](int id) {
    const Craftable* recipe = CraftingCatalogue::get().GetCraftable(id);
    return !recipe ||
           (recipe->name != kind.craftable && !recipe->IsOneOf(kind.craftableObjectTypes));
  });
}

std::vector<std::string> QuestTargets::Animals() {
  std::vector<std::string> names;
  const bool hasWater = LandHas(QuestKind::Need::Water);
  for (const auto& [kind, habits] : Inhabitant::All())
    if (kind->Get<Pettable>() && !kind->Get<Mob>()->IsHuman() &&
        (hasWater || kind->Get<MobSpawnConfig>()->canSpawnOnGround()) &&
        MobsContainer::GetMobSprite(habits.name))  // a quest shows the animal's icon
      names.push_back(habits.name);
  return names;
}

int QuestTargets::StepsLeft(QuestType kind) {
  constexpr int Unlimited = std::numeric_limits<int>::max();
  switch (kind) {
    case QuestType::UnlockSilverRod: {
      constexpr int SilverRod = 0;  // the id of the silver rod's recipe
      return PlayerData::get().playerItems.GetCraftableCount(SilverRod) > 0 ? 0 : 1;
    }
    case QuestType::GetXLevel: {
      constexpr int MaxExperience = 1000;  // a level that needs more would take hours
      return Manager::Contains<ProgressManager>() &&
                     Manager::Get<ProgressManager>().experienceNeededToNextLevel() <= MaxExperience
                 ? Unlimited
                 : 0;
    }
    case QuestType::BuyXClothes: {
      if (!Manager::Contains<ProgressManager>()) return 0;
      const int level = Manager::Get<ProgressManager>().level();
      return int(std::ranges::count_if(DressupPiece::All(), [level](const DressupPiece& piece) {
        return !piece.Owned() && piece.LevelNeeded() <= level;
      }));
    }
    default:
      return Unlimited;
  }
}

bool QuestTargets::LandHas(QuestKind::Need need) {
  using Need = QuestKind::Need;
  const auto* land =
      dynamic_cast<Dunmarl::CommonTerrainGenerator*>(Dunmarl::Engine::TerrainGenerator.Get());
  switch (need) {
    case Need::Water:  // open water: frozen lakes don't count
      return land && !land->ice.enabled &&
             std::ranges::any_of(land->terrainHeightRamp.keys, [&](const auto& ground) {
               return ground.value < float(land->waterHeight);
             });
    case Need::Chests:
      return land && land->chests.placeProbability > 0;
    case Need::Animals:
      return !Animals().empty();
    case Need::Mounts:
      return std::ranges::any_of(Inhabitant::All(), [](const Inhabitant& animal) {
        return animal.kind->Get<Mountable>() != nullptr;
      });
    default:
      return true;
  }
}
