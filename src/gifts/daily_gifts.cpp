/*
 * Turns a kind of reward and a count into changes to the player's possessions, and collects
 * pictures of what was given. GiveDailyReward picks a helper by kind; the helper gives or unlocks
 * at once and returns an empty list if it had nothing to give. That empty list is the signal to
 * give tickets instead, so a helper must not return one after giving something.
 */
#include "gifts/daily_gifts.h"

#include "common/core/random.h"
#include "crafting/crafting_manager.h"
#include "economy/ad_unlock_handler.h"
#include "mobs/pets/pets_list.h"
#include "player/inventory/blocks_controller.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "player/inventory/voxel_sprite.h"
#include "player/looks/clothes_unlock_rules.h"
#include "player/looks/skin_list.h"
#include "ports/soft_currency.h"

namespace {
using Common::Managers::Manager;

/// Returns `count` copies of an icon, but at most five.
Gifts Icons(const std::string& name, int count, Gift::Place place) {
  // A count of 0 still shows one icon, and 500 coins show five.
  constexpr int MaxIcons = 5;
  return Gifts(std::clamp(count, 1, MaxIcons),
               {engine::Load<engine::Sprite>("widgets/icons/" + name), place});
}

Gifts GiveBlocks() {
  Gifts gifts;
  for (const auto* block : BlocksController().VoxelsToNextUnlock())
    gifts.push_back({VoxelSprite::GetVoxelSprite(*block)});
  // The pictures are collected before this call, because the unlock changes which blocks come
  // next.
  if (!gifts.empty()) BlocksController::UnLockNextPackage(Dunmarl::Category::none);
  return gifts;
}

Gifts GiveClothes() {
  SkinList* skins = SkinList::ForPlayer();
  Gifts gifts;
  if (skins)
    for (auto& picture : skins->GetNextToUnlockSprites()) gifts.push_back({std::move(picture)});
  // The call named for a watched video does the unlocking here too. It comes after the sprites of
  // the next clothes were read.
  if (!gifts.empty()) ClothesUnlockRules::OnVideoWatched();
  return gifts;
}

Gifts GivePet() {
  const std::string kind = PetsList::UnlockNext();
  // An empty name means that no pet was unlocked.
  if (kind.empty()) return {};
  return {{MobsContainer::GetMobSprite(kind)}};
}

Gifts GiveCraftable() {
  if (!Manager::Contains<CraftingManager>()) return {};
  std::vector<const Craftable*> all;
  for (const Craftable* craftable : Manager::Get<CraftingManager>().GetCraftableList())
    if (craftable && craftable->craftableType == Craftable::type::Block &&
        craftable->ShouldBeActive())
      all.push_back(craftable);
  // Without this return, the random index below would point into an empty list.
  if (all.empty()) return {};
  const Craftable& gift = *all[engine::Random::Range(0, static_cast<int>(all.size()))];
  PlayerItems& items = PlayerData::get().playerItems;
  items.OnCraftableUnlockByAd(gift.id, false);
  items.AddCraftable(gift.id, 1);
  return {{gift.GetGraphic()}};
}

Gifts GiveResources(int count) {
  // One backpack stands for all the materials, whatever the count.
  return GiveMaterials(count) ? Icons("backpack", 1, Gift::Hand) : Gifts();
}

Gifts GiveTickets(int count) {
  if (!Manager::Contains<TicketsManager>()) return {};
  Manager::Get<TicketsManager>().AddTickets(count);
  return Icons("ticket", count, Gift::Purse);
}

/// Calls `give` `count` times, and returns all the gifts.
Gifts Repeat(int count, Gifts (*give)()) {
  // Each round sees the unlocks of the rounds before it, so a count of 2 can unlock two packages
  // in a row. A round that finds nothing adds no pictures; tickets replace the reward only if all
  // rounds were empty.
  Gifts all;
  for (int i = 0; i < count; ++i)
    for (auto& gift : give()) all.push_back(std::move(gift));
  return all;
}
}  // namespace

bool GiveMaterials(int count) {
  if (!Manager::Contains<CraftingManager>()) return false;
  const auto materials = Manager::Get<CraftingManager>().GetResourcesList(true);
  // Each material gets the full count: with 4 materials and a count of 5, 20 items are added.
  for (const Resource& material : materials)
    PlayerData::get().playerItems.AddResource(material.id, count);
  return !materials.empty();
}

Gifts GiveDailyReward(DailyRewards kind, int count) {
  // If the player already owns everything of this kind, he gets this many tickets.
  constexpr int TicketsInstead = 5;
  Gifts gifts;
  switch (kind) {
    case DailyRewards::Block:
      gifts = Repeat(count, GiveBlocks);
      break;
    case DailyRewards::Skin:
      gifts = Repeat(count, GiveClothes);
      break;
    case DailyRewards::Craftable:
      gifts = Repeat(count, GiveCraftable);
      break;
    // This kind, Tickets and Coins return directly, so the substitute at the end does not apply to
    // them.
    case DailyRewards::NoAds:
      Manager::Get<AdUnlockHandler>().SetNoAds(true);
      return Icons("star", 1, Gift::Hand);
    case DailyRewards::Tickets:
      return GiveTickets(count);
    case DailyRewards::Coins:
      SoftCurrency::get().OnSoftCurrencyChange(count);
      return Icons("coin", count, Gift::Purse);
    case DailyRewards::Resources:
      gifts = GiveResources(count);
      break;
    case DailyRewards::Animal:
      gifts = Repeat(count, GivePet);
      break;
    case DailyRewards::None:
      break;
  }
  // The list is also empty for None, for a number outside the enum, and for an unlocking kind with
  // a count below 1.
  return gifts.empty() ? GiveTickets(TicketsInstead) : gifts;
}
