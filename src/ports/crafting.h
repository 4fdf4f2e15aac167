#pragma once

#include <optional>

#include "common/core/port.h"
#include "ports/craftable.h"

/// What other features ask of crafting. Without it no block needs crafting.
struct CraftingCatalogue : Common::Port<CraftingCatalogue> {
  virtual ~CraftingCatalogue() = default;

  virtual const Craftable* GetCraftable(int /*id*/) { return nullptr; }
  virtual CraftableStatus GetCraftableStatus(int id) {
    const Craftable* craftable = GetCraftable(id);
    return craftable ? craftable->status() : CraftableStatus::Undefined;
  }
  /// The craftable that places the block, or -1.
  virtual int GetCraftableIdFromBlock(std::uint16_t /*block*/) { return -1; }
  bool IsBlockCraftable(std::uint16_t block) { return GetCraftableIdFromBlock(block) >= 0; }
  /// The recipe of that weapon; none if this game has no such one.
  virtual const Craftable* GetWeaponById(int /*weaponId*/) { return nullptr; }
  /// All that can be gathered, in the catalogue's order.
  virtual std::vector<int> ResourceIds() { return {}; }
  /// One that may lie in a chest. None without any.
  virtual std::optional<int> RandomResource() { return {}; }
  virtual std::shared_ptr<engine::Sprite> GetResourceImage(int /*resource*/) { return {}; }
  /// In the player's language.
  virtual std::string GetResourceTitle(int /*resource*/) { return {}; }
};
