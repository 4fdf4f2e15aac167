/*
 * Answers questions about one recipe: whether it is shown, unlocked, affordable and still worth
 * making, and what it looks like in the menu and the world. `status` is the hub: it combines the
 * world rules, the quests and the inventory into one value, and `ShouldBeActive` and
 * `GetStatusValue` build on it. No result is kept here, so each call reflects the player's items
 * and quests at that moment. The answers about blocks rest on `blockId`, where a negative number
 * means that no block is linked.
 */
#include "ports/craftable.h"

#include <algorithm>

#include "common/scene/misc.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/inventory/voxel_sprite.h"
#include "ports/quests.h"
#include "ports/survival.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

using Common::Managers::Manager;

// Splits at the first space, so the name may contain spaces itself. "8% Stone" gives 0.08 and
// "Stone"; "2 Iron Bar" gives 2 and "Iron Bar". Text without a space or without a valid number
// returns false and leaves `out` as it was.
bool engine::Value<Amount>::Read(std::string_view text, Amount& out, ReadContext&) {
  const auto end = text.find(' ');
  if (end == text.npos) return false;
  std::string_view number = text.substr(0, end);
  const bool isPercentage = number.ends_with('%');
  if (isPercentage) number.remove_suffix(1);
  double value;
  if (!ReadNumber(number, value)) return false;
  out = {float(isPercentage ? value / 100 : value), std::string(text.substr(end + 1))};
  return true;
}
std::string engine::Value<Amount>::Print(const Amount& amount) {
  return Join(amount.number, " ", amount.name);
}

// The first state that applies wins, so a locked recipe reports Locked even if its costs are
// missing too.
CraftableStatus Craftable::status() const {
  if (ShouldBeHidden()) return CraftableStatus::Hidden;
  // An unlock by ad is enough alone. Without it, both the recipe's own quests and the count of
  // quests in its world must be passed, unless the stored override is 1.
  const bool unlocked = PlayerData::get().playerItems.IsCraftableUnlockedByAd(id) ||
                        (IsQuestPassed() && IsEnoughWorldQuestsPassed()) ||
                        engine::Store::GetInt("overrideschematicsadsnumber") == 1;
  if (!unlocked) return CraftableStatus::Locked;
  if (!HaveEnoughResources() || !HaveEnoughCraftable()) return CraftableStatus::NoResources;
  return IsFullyUpgraded() ? CraftableStatus::FullyUpgraded : CraftableStatus::Craftable;
}

// If recipes are split by world, a connected recipe shows in its own world, and elsewhere once
// enough of that world's quests are passed. For a recipe without a world, the settings of the game
// decide.
bool Craftable::ShouldBeHidden() const {
  const auto& settings = Gameplay::ModelManager::Of<WorldsSettingsModule>();
  if (!settings.GetCraftRecipesPerWorldEnabled()) return false;
  if (connectedWorldID.empty()) return settings.IsThisGameZanthe();
  return !IsEnoughWorldQuestsPassed() &&
         Manager::Get<SavedWorldManager>().GetCurrentWorld().uniqueId != connectedWorldID;
}

// An empty list of costs passes, since `all_of` is true for no elements.
bool Craftable::HaveEnoughResources() const {
  const auto& items = PlayerData::get().playerItems;
  return std::ranges::all_of(requiredResourcesToCraft, [&](const Resource& needed) {
    return items.GetResourcesCount(needed.id) >= needed.count;
  });
}

bool Craftable::HaveEnoughCraftable() const {
  const auto& items = PlayerData::get().playerItems;
  return std::ranges::all_of(requiredCraftableToCraft, [&](const Resource& needed) {
    return items.GetCraftableCount(needed.id) >= needed.count;
  });
}

// A negative `upgradeId` marks the last step of a chain of upgrades, so owning that step means
// that nothing is left to buy.
bool Craftable::IsFullyUpgraded() const {
  return craftableType == type::Upgradeable && upgradeId < 0 &&
         PlayerData::get().playerItems.GetCraftableCount(id) > 0;
}

bool Craftable::MayHaveMore() const {
  const bool isSingle =
      craftableType == type::Upgradeable ||
      (craftableType == type::Weapon && !Survival::get().CanOwnMoreThanOne(weaponId));
  return !isSingle || PlayerData::get().playerItems.GetCraftableCount(id) < 1;
}

bool Craftable::IsQuestPassed() const { return Quests::get().IsQuestPassed(unlockingQuestId); }

bool Craftable::IsEnoughWorldQuestsPassed() const {
  return Quests::get().GetQuestCountPassedInWorld(connectedWorldID) >= worldQuestNeeded;
}

bool Craftable::ShouldBeActive() const {
  return showInCraftableList && status() != CraftableStatus::Hidden;
}

// Craftable and NoResources both give 0, so the value stays the same when the player runs out of
// materials.
int Craftable::GetStatusValue() const {
  switch (status()) {
    case CraftableStatus::Locked:
      return 1;
    case CraftableStatus::Undefined:
      return 2;
    case CraftableStatus::FullyUpgraded:
      return 3;
    default:
      return 0;
  }
}

bool Craftable::isQuestOnList(int questId) const {
  return std::ranges::find(unlockingQuestId, questId) != unlockingQuestId.end();
}

std::shared_ptr<engine::Sprite> Craftable::GetGraphic() const {
  // A sprite of the recipe's own takes precedence over the picture of the block. Without either,
  // the null sprite is returned.
  if (sprite || blockId < 0) return sprite;
  return VoxelSprite::GetVoxelSprite(static_cast<std::uint16_t>(blockId));
}

std::string Craftable::Title() const {
  const char* keyPrefix = craftableType == type::Block ? "block." : "craftable.";
  return Common::Managers::TranslationsManager::GetText(
      keyPrefix + Common::Utils::Misc::CustomNameToKey(name), name);
}

engine::Object* Craftable::craftableObject() const {
  // The test for a negative id must come before the cast, which would turn -1 into 65535.
  if (craftableType != type::Block || blockId < 0) return nullptr;
  return &Dunmarl::Engine::GetVoxelTemplate(static_cast<std::uint16_t>(blockId));
}

bool Craftable::IsOneOf(const std::vector<std::string>& componentClasses) const {
  auto matches = [&](const engine::Component& component) {
    // Climbs from the component's class through its bases, so the name of a base class also
    // matches components derived from it.
    for (const engine::Type* type = &component.GetType(); type; type = type->base)
      if (std::ranges::count(componentClasses, type->shortName)) return true;
    return false;
  };
  auto hasMatch = [&](const engine::Object* object) {
    return object && std::ranges::any_of(object->Components(), [&](const auto& component) {
             return matches(*component);
           });
  };
  // A custom object decides alone. Otherwise a match on the block or on the template that its
  // events bring is enough.
  if (customCraftableObject) return hasMatch(&customCraftableObject->Prototype());
  const engine::Object* block = craftableObject();
  const auto* events = block ? block->Get<Dunmarl::VoxelEvents>() : nullptr;
  const engine::Template* spawned = events ? events->Brings() : nullptr;
  return hasMatch(block) || (spawned && hasMatch(&spawned->Prototype()));
}

ICustomCraftingItem* Craftable::CustomItem() const {
  return customCraftableObject ? customCraftableObject->Get<ICustomCraftingItem>() : nullptr;
}

std::string Craftable::GetStatsCategory() const {
  return Common::Utils::Misc::CustomNameToKey(engine::NameOf(craftableType));
}

std::string Craftable::GetStatsName() const {
  // Blocks go by their number, which `CraftableList::Init` fills in, so ask after it has run.
  return craftableType == type::Block ? std::to_string(blockId)
                                      : Common::Utils::Misc::CustomNameToKey(name);
}
