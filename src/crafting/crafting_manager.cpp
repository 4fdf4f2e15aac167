/*
 * Joins the catalogue of recipes and resources to the running game. The start of gameplay loads
 * the faction's recipes, links them to blocks and then connects them to the worlds of the shop.
 * Destroyed blocks arrive at `Spawn`, which looks up what they yield and hands a pickup to
 * `Pickups`. All lookups share one `CraftableList`, which is built on first use.
 */
#include "crafting/crafting_manager.h"

#include "common/core/random.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "ports/factions.h"
#include "ports/pet_eggs.h"
#include "ports/quests.h"
#include "voxel/core/engine.h"
#include "worlds/shop/shop_worlds.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(CraftingManager)

using Common::Managers::CraftingSettings, Common::Managers::GameCallbacksManager,
    Common::Managers::Manager;
using engine::vec3;

namespace {
bool IsCraftingEnabled() {
  return Gameplay::ModelManager::Of<CraftingSettings>().IsCraftingEnabled();
}

/// The velocity of the item that a destroyed block drops. The item hops straight up, so that it
/// stays where the player looks.
constexpr vec3 Hop{0, 2, 0};
}  // namespace

// `OnGameplayStarted` is reached through this registration, and with it the loading and linking of
// recipes.
void CraftingManager::Init() { Get<GameCallbacksManager>().RegisterListener(*this); }

CraftableList& CraftingManager::GetCraftableListInstance() {
  // Built once and then kept, so the recipe pointers handed out stay valid as long as the manager
  // lives.
  if (!list_) list_.emplace();
  return *list_;
}

void CraftingManager::LoadCraftableList() {
  // Goes before `Init`, so that the faction's block recipes are in the list when the blocks are
  // linked. `Init` runs even if the folder hasn't changed, since the world may have.
  GetCraftableListInstance().AddCraftableList(Factions::get().Recipes());
  // Init moves blocks to another category, which would be wrong in a game without crafting.
  if (Dunmarl::Engine::EngineInstance && IsCraftingEnabled()) GetCraftableListInstance().Init();
}

void CraftingManager::OnGameplayStarted() {
  // Must come first: offers are matched by id, and one for a recipe that isn't in the list yet
  // would be skipped.
  LoadCraftableList();
  ConnectRecipesToWorlds();
}

/// Connects each recipe that worlds of the shop offer to one of them. If there are several, it is
/// one whose quests have unlocked the recipe already, or else the world around the player.
void CraftingManager::ConnectRecipesToWorlds() {
  if (!Contains<ShopWorlds>()) return;
  const std::string here = Get<SavedWorldManager>().GetCurrentWorld().uniqueId;
  for (const DownloadWorld& world : Get<ShopWorlds>().All())
    for (const Recipe& offer : world.recepies) {
      Craftable* recipe = GetCraftable(offer.id);
      if (!recipe) continue;
      const bool isOpen = Quests::get().GetQuestCountPassedInWorld(world.id) >= offer.quest_needed;
      // Reads the connection made so far, so it has to be worked out before the two assignments
      // below replace it.
      const bool wasOpen = !recipe->connectedWorldID.empty() && recipe->IsEnoughWorldQuestsPassed();
      // The first offer is taken as it comes. A later one replaces it if its own quests are
      // passed, or if it belongs to the current world and the connection so far isn't open. Say A
      // has 0 of 3 quests passed, B, the current world, 1 of 2, and C 2 of 2: the recipe goes from
      // A to B and ends at C. Of several open worlds, the last one listed is kept.
      if (!recipe->connectedWorldID.empty() && !isOpen && (wasOpen || world.id != here)) continue;
      recipe->connectedWorldID = world.id;
      recipe->worldQuestNeeded = offer.quest_needed;
    }
}

int CraftingManager::GetCraftableIdFromBlock(std::uint16_t block) {
  const Craftable* craftable = GetCraftableFromBlock(block);
  return craftable ? craftable->id : -1;
}

std::shared_ptr<engine::Sprite> CraftingManager::GetCraftableGraphic(int id) {
  const Craftable* craftable = GetCraftable(id);
  return craftable ? craftable->GetGraphic() : nullptr;
}

std::vector<Resource> CraftingManager::GetResourcesList(bool getOnlyVisibleOnList) {
  std::vector<Resource> resources;
  for (const ResourceSpawn* resource : GetCraftableListInstance().resourcesList())
    if (!getOnlyVisibleOnList || !resource->disableShowInResourcesPanel)
      resources.push_back({resource->id, 0});
  return resources;
}

std::vector<int> CraftingManager::ResourceIds() {
  std::vector<int> ids;
  for (const ResourceSpawn* resource : GetCraftableListInstance().resourcesList())
    ids.push_back(resource->id);
  return ids;
}

std::shared_ptr<engine::Sprite> CraftingManager::GetResourceImage(int resource) {
  const ResourceSpawn* definition = GetResourceDefinition(resource);
  return definition ? definition->GetImage() : nullptr;
}
std::string CraftingManager::GetResourceTitle(int resource) {
  const ResourceSpawn* definition = GetResourceDefinition(resource);
  return definition ? definition->Title() : std::string();
}

std::optional<int> CraftingManager::RandomResource() {
  std::vector<int> ids;
  for (const ResourceSpawn* resource : GetCraftableListInstance().resourcesList())
    if (!resource->disableRandomSpawning) ids.push_back(resource->id);
  // Caught here so that `Random` has at least one id to choose from.
  if (ids.empty()) return {};
  return Common::Utils::Misc::Random(ids);
}

int CraftingManager::ShouldSpawnEgg() {
  // If several resources are marked, the first in the list is the egg.
  for (const ResourceSpawn* resource : GetCraftableListInstance().resourcesList())
    if (resource->isSpawnByMob) return resource->id;
  return -1;
}

namespace {
struct CraftingEggs : PetEggs {
  std::optional<Kind> Egg() override {
    // The egg can be asked for while no crafting manager exists; the answer is then that there is
    // none.
    if (!Manager::Contains<CraftingManager>()) return {};
    auto& crafting = Manager::Get<CraftingManager>();
    // Without an egg the id is -1, which finds no definition as long as no resource is left with
    // that default id.
    const ResourceSpawn* egg = crafting.GetResourceDefinition(crafting.ShouldSpawnEgg());
    return egg ? std::optional(Kind{egg->id, egg->timeLimit}) : std::nullopt;
  }
} eggs;
}  // namespace

void CraftingManager::Spawn(std::uint16_t block, vec3 position) {
  if (!IsCraftingEnabled()) return;
  // A block with a recipe yields its own item or nothing; it doesn't fall through to the roll for
  // resources. Other forms of a block drop the same item, since they share its recipe.
  if (const Craftable* craftable = GetCraftableFromBlock(block)) {
    if (craftable->spawnResourceWhenDestroyed)
      Pickups::Drop(CraftablePickup(craftable->id), position, Hop);
  } else {
    // The roll may give -1, which `SpawnResource` ignores.
    SpawnResource(position, GetCraftableListInstance().GetResourceToSpawn(block), false);
  }
}

void CraftingManager::SpawnResource(vec3 position, int resource, bool spawnWithRandomForce) {
  // Ids without a definition are dropped silently, so callers can pass on the result of a lookup
  // or a roll unchecked.
  if (GetResourceDefinition(resource))
    Pickups::Drop(ResourcePickup(resource), position,
                  spawnWithRandomForce ? Pickups::RandomPush() : Hop);
}

void CraftingManager::SpawnRandomResource(vec3 position, bool spawnWithRandomForce) {
  // Unlike `Spawn`, this doesn't ask whether crafting is enabled; that is up to the caller.
  if (auto resource = RandomResource()) SpawnResource(position, *resource, spawnWithRandomForce);
}

void CraftingManager::SpawnCustomCraftable(vec3 position, const Craftable& craftable) {
  // No velocity is passed, so the item doesn't get the hop of a block's drop.
  if (IsCraftingEnabled()) Pickups::Drop(CraftablePickup(craftable.id), position);
}
