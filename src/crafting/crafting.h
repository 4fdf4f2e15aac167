#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "player/inventory/resource.h"

enum class CraftableStatus { NoResources, Craftable, Locked, Undefined, FullyUpgraded, Hidden };

/// A thing that the player makes out of others.
struct Craftable {
  int id = 0;
  std::vector<Resource> requiredResourcesToCraft;
  std::vector<Resource> requiredCraftableToCraft;  // by the ids of craftables
  std::vector<int> unlockingQuestId;
  std::shared_ptr<engine::Template> craftableObject;  // what stands in the world; may be absent
  std::string statsCategory, statsName;
};

/// Everything that can be crafted. Without it no block needs crafting.
struct CraftingCatalogue : Common::Port<CraftingCatalogue> {
  virtual ~CraftingCatalogue() = default;

  virtual const Craftable* GetCraftable(int /*id*/) { return nullptr; }
  virtual CraftableStatus GetCraftableStatus(int /*id*/) { return CraftableStatus::Undefined; }
  /// The world that is played doesn't have it.
  virtual bool ShouldBeHidden(int /*id*/) { return false; }
  /// The craftable that places the block, or -1.
  virtual int GetCraftableIdFromBlock(std::uint16_t /*block*/) { return -1; }
  bool IsBlockCraftable(std::uint16_t block) { return GetCraftableIdFromBlock(block) >= 0; }
  /// All that can be gathered, in the catalogue's order.
  virtual std::vector<int> ResourceIds() { return {}; }
  /// One that may lie in a chest. None without any.
  virtual std::optional<int> RandomResource() { return {}; }
  virtual std::shared_ptr<engine::Sprite> GetResourceImage(int /*resource*/) { return {}; }
};
