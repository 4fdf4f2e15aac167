// What the player can make, and what for.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "ports/resource.h"

enum class CraftableStatus { NoResources, Craftable, Locked, Undefined, FullyUpgraded, Hidden };

/// Role of the component that says what a Custom craftable does.
struct ICustomCraftingItem {
  virtual ~ICustomCraftingItem() = default;
  /// One was made.
  virtual void OnCraftAction() {}
  /// The player has one, and uses it.
  virtual void OnUseAction(int craftableId) = 0;
};

/// So many of a thing, or a share of all cases, as recipes write it: "4 Wood", "25% Stone".
struct Amount {
  float number = 0;
  std::string name;
};
template <>
struct engine::Value<Amount> {
  static bool Read(std::string_view text, Amount& out, ReadContext&);
  static std::string Print(const Amount& amount);
};

/// A recipe. They stand in content/crafting/recipes/ (see craftable_list.h).
class Craftable {
 public:
  enum class type { Block, Mob, Weapon, Upgradeable, Custom };
  enum class RecipeCategory { BLUEPRINT, FURNITURE, OTHER };

  /// Of the block that it places, or that stands for the creature; what players call all else. None
  /// keeps a place free.
  std::string name;
  type craftableType = type::Block;
  /// Resources and other craftables, by their names.
  std::vector<Amount> cost;
  /// The quests that must all be passed before it can be made.
  std::vector<int> unlockingQuestId;

  std::shared_ptr<engine::Sprite> sprite;                   // in place of the block's icon
  std::shared_ptr<engine::Template> customCraftableObject;  // with an ICustomCraftingItem
  /// Its block comes back when it is destroyed.
  bool spawnResourceWhenDestroyed = true;
  int weaponId = 0;
  int upgradeId = -1;            // an Upgradeable's next step
  std::string connectedWorldID;  // the world whose quests open it
  int worldQuestNeeded = 0;      // how many of them
  DESCRIBE(Craftable, void, name, craftableType, cost, unlockingQuestId, sprite,
           customCraftableObject, spawnResourceWhenDestroyed, weaponId, upgradeId, connectedWorldID,
           worldQuestNeeded)

  // Known once the catalogue is built
  int id = -1;
  int blockId = -1;  // that it places, or that stands for the creature; -1 for none
  RecipeCategory recipeCategory = RecipeCategory::OTHER;
  bool isListedFirst = false;
  std::vector<Resource> requiredResourcesToCraft;
  std::vector<Resource> requiredCraftableToCraft;  // by the ids of craftables

  /// Changed by the list of recipes, which shows one step of a chain.
  bool showInCraftableList = true;

  /// For the player as he is now.
  CraftableStatus status() const;
  /// The loaded world doesn't have it.
  bool ShouldBeHidden() const;
  bool HaveEnoughResources() const;
  bool HaveEnoughCraftable() const;
  bool IsFullyUpgraded() const;
  /// One of some weapons is enough, and a step of a chain is made once.
  bool MayHaveMore() const;
  bool IsQuestPassed() const;
  bool IsEnoughWorldQuestsPassed() const;
  /// Lists of recipes have it.
  bool ShouldBeActive() const;
  /// Sorts lists of blocks.
  int GetStatusValue() const;
  bool isQuestOnList(int questId) const;

  std::shared_ptr<engine::Sprite> GetGraphic() const;
  /// In the player's language.
  std::string Title() const;
  /// The prototype of the block; none for others.
  engine::Object* craftableObject() const;
  /// What it is, or brings into the world, has a component of one of these classes.
  bool IsOneOf(const std::vector<std::string>& componentClasses) const;
  /// None for all but Custom ones.
  ICustomCraftingItem* CustomItem() const;
  // What statistics call it
  std::string GetStatsCategory() const;
  std::string GetStatsName() const;
};
DESCRIBE_ENUM_IN(Craftable, type, Block, Mob, Weapon, Upgradeable, Custom)
DESCRIBE_ENUM_IN(Craftable, RecipeCategory, BLUEPRINT, FURNITURE, OTHER)
