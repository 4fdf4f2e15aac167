// The record of a recipe, which features outside crafting need to read, too.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "ports/resource.h"

enum class CraftableStatus { NoResources, Craftable, Locked, Undefined, FullyUpgraded, Hidden };

/// The interface of the component that gives a Custom craftable its behaviour.
struct ICustomCraftingItem {
  virtual ~ICustomCraftingItem() = default;
  /// Called when the player has crafted the item.
  virtual void OnCraftAction() {}
  /// Called when the player uses the item from the inventory.
  virtual void OnUseAction(int craftableId) = 0;
};

/// A count or a probability with a name, as recipe files write it: "4 Wood", "25% Stone". A
/// percentage is read as a fraction (0.25).
struct Amount {
  float number = 0;
  std::string name;
};
template <>
struct engine::Value<Amount> {
  static bool Read(std::string_view text, Amount& out, ReadContext&);
  static std::string Print(const Amount& amount);
};

/// A recipe. Recipes are written in content/crafting/recipes/ (see craftable_list.h).
class Craftable {
 public:
  enum class type { Block, Mob, Weapon, Upgradeable, Custom };
  enum class RecipeCategory { BLUEPRINT, FURNITURE, OTHER };

  /// For a Block or a Mob, the name of its block; for other types, the name that players see. An
  /// entry with an empty name only reserves its id.
  std::string name;
  type craftableType = type::Block;
  /// The ingredients: resources and other craftables, by their names.
  std::vector<Amount> cost;
  /// The ids of the global quests that must all be passed before this recipe can be crafted.
  std::vector<int> unlockingQuestId;

  std::shared_ptr<engine::Sprite> sprite;  // optional; replaces the block's icon
  /// For the type Custom: a template that has an ICustomCraftingItem component.
  std::shared_ptr<engine::Template> customCraftableObject;
  /// If true, destroying the placed block drops this craftable as an item.
  bool spawnResourceWhenDestroyed = true;
  int weaponId = 0;
  int upgradeId = -1;            // the recipe id of the next step in an upgrade chain; -1 if none
  std::string connectedWorldID;  // the world whose quests unlock the recipe; empty for none
  int worldQuestNeeded = 0;      // how many quests of the world `connectedWorldID` must be done
  DESCRIBE(Craftable, void, name, craftableType, cost, unlockingQuestId, sprite,
           customCraftableObject, spawnResourceWhenDestroyed, weaponId, upgradeId, connectedWorldID,
           worldQuestNeeded)

  // The recipe's id. Like the fields after it, it is filled in when the catalogue is built.
  int id = -1;
  int blockId = -1;  // the recipe's block, or its creature's spawner block; -1 for none
  RecipeCategory recipeCategory = RecipeCategory::OTHER;
  bool isListedFirst = false;
  std::vector<Resource> requiredResourcesToCraft;
  std::vector<Resource> requiredCraftableToCraft;  // the craftables among the ingredients

  /// Whether the crafting list may show this recipe. The list clears it for the steps of an upgrade
  /// chain that the player has moved past.
  bool showInCraftableList = true;

  /// Works out whether the player can craft this recipe now, from the inventory and the quests.
  CraftableStatus status() const;
  /// True if this edition ties recipes to worlds, and this recipe isn't available in the current
  /// world.
  bool ShouldBeHidden() const;
  bool HaveEnoughResources() const;
  bool HaveEnoughCraftable() const;
  bool IsFullyUpgraded() const;
  /// False if the player already owns one and can't own a second, as with upgrades and some
  /// weapons.
  bool MayHaveMore() const;
  bool IsQuestPassed() const;
  bool IsEnoughWorldQuestsPassed() const;
  /// True unless the recipe is hidden, in this world or as an outgrown upgrade. It may be locked.
  bool ShouldBeActive() const;
  /// Returns the recipe's sort key, from its status: 0 if unlocked or hidden, 1 if locked, and 3 if
  /// fully upgraded.
  int GetStatusValue() const;
  bool isQuestOnList(int questId) const;

  std::shared_ptr<engine::Sprite> GetGraphic() const;
  /// Returns the crafted item's name in the player's language.
  std::string Title() const;
  /// Returns the template object of the block that this recipe makes; null if the recipe's type
  /// isn't Block.
  engine::Object* craftableObject() const;
  /// True if this craftable's template, or the object that its block spawns, has a component of one
  /// of these classes or of a derived one.
  bool IsOneOf(const std::vector<std::string>& componentClasses) const;
  /// Returns the behaviour of a Custom craftable; null for other types.
  ICustomCraftingItem* CustomItem() const;
  // The recipe's category and name in the statistics
  std::string GetStatsCategory() const;
  std::string GetStatsName() const;
};
DESCRIBE_ENUM_IN(Craftable, type, Block, Mob, Weapon, Upgradeable, Custom)
DESCRIBE_ENUM_IN(Craftable, RecipeCategory, BLUEPRINT, FURNITURE, OTHER)
