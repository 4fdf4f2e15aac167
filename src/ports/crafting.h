#pragma once

#include <optional>

#include "common/core/port.h"
#include "ports/craftable.h"

/// The catalogue of recipes and resources. In an edition without crafting it is empty, and no block
/// needs to be crafted.
struct CraftingCatalogue : Common::Port<CraftingCatalogue> {
  virtual ~CraftingCatalogue() = default;

  virtual const Craftable* GetCraftable(int /*id*/) { return nullptr; }
  virtual CraftableStatus GetCraftableStatus(int id) {
    const Craftable* craftable = GetCraftable(id);
    return craftable ? craftable->status() : CraftableStatus::Undefined;
  }
  /// Returns the id of the craftable that places the block, or -1.
  virtual int GetCraftableIdFromBlock(std::uint16_t /*block*/) { return -1; }
  bool IsBlockCraftable(std::uint16_t block) { return GetCraftableIdFromBlock(block) >= 0; }
  /// Returns the recipe of that weapon, or null if this edition has none.
  virtual const Craftable* GetWeaponById(int /*weaponId*/) { return nullptr; }
  /// Returns the ids of all resources that can be gathered, in the catalogue's order.
  virtual std::vector<int> ResourceIds() { return {}; }
  /// Returns the id of a random resource for a treasure chest; empty if there are no resources.
  virtual std::optional<int> RandomResource() { return {}; }
  virtual std::shared_ptr<engine::Sprite> GetResourceImage(int /*resource*/) { return {}; }
  /// Returns the resource's name in the player's language.
  virtual std::string GetResourceTitle(int /*resource*/) { return {}; }
};
