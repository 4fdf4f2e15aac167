// The catalogue of recipes and resources, and the files that it is read from. One file holds a
// family of recipes:
//
//   <recipes firstId="80" recipeCategory="FURNITURE">      content/crafting/recipes/home.xml
//     <recipe name="Stool" cost="2 Wood"/>
//     <recipe name="Lantern" cost="1 Iron, 1 Torch" unlockingQuestId="4"/>
//   </recipes>
//
// A file's recipes are numbered from its `firstId`. Inventories are saved with these ids, so add
// new recipes at the end and leave an empty <recipe/> for a removed one.
//
//   <resources>                                            content/crafting/resources/
//     <resource id="0" name="Coal" image="crafting/icons/coal" from="8% Stone"/>
//   </resources>
#pragma once

#include <map>

#include "ports/craftable.h"

/// The definition of a resource that the player can gather.
struct ResourceSpawn {
  int id = -1;  // the resource's id; saved in inventories, so it must never change
  std::string name;
  std::shared_ptr<engine::Sprite> image;
  /// The blocks that drop this resource, by name, each with its probability (0..1). A block drops
  /// one item at most.
  std::vector<Amount> from;
  bool isSpawnByMob = false;  // true for the resource that pets lay: the egg
  int timeLimit = 30;         // for the egg: the minimum seconds between two eggs from one pet
  bool disableRandomSpawning = false, disableShowInResourcesPanel = false;
  /// True if most landscapes lack the blocks that drop this resource; quests then never ask for
  /// it.
  bool isSeldom = false;
  /// The landscapes that lack the blocks that drop this resource; quests don't ask for it there.
  std::vector<std::string> missingIn;
  DESCRIBE(ResourceSpawn, void, id, name, image, from, isSpawnByMob, timeLimit,
           disableRandomSpawning, disableShowInResourcesPanel, isSeldom, missingIn)

  const std::shared_ptr<engine::Sprite>& GetImage() const { return image; }
  /// Returns the resource's name in the player's language.
  std::string Title() const;
};

struct RecipeFile : engine::DataRecord {
  int firstId = 0;
  Craftable::RecipeCategory recipeCategory = Craftable::RecipeCategory::OTHER;
  bool isListedFirst = false;  // the menu lists its recipes before all others
  std::vector<Craftable> recipe;
  DESCRIBE(RecipeFile, void, firstId, recipeCategory, isListedFirst, recipe)
};
struct ResourceFile : engine::DataRecord {
  std::vector<ResourceSpawn> resource;
  DESCRIBE(ResourceFile, void, resource)
};

/// All recipes and resources. Lookups return null for unknown ids.
class CraftableList {
 public:
  /// Loads the files in these folders. Blocks aren't looked up until Init.
  explicit CraftableList(std::string_view recipes = "crafting/recipes",
                         std::string_view resources = "crafting/resources");
  /// Links the recipes to their blocks, and moves those blocks to the category `craftable`. A block
  /// or creature recipe without its block is dropped. Call it once the block table exists.
  void Init();
  /// Adds the recipes of an extra folder, such as a faction's, replacing those of the previous
  /// call. Call Init afterwards.
  void AddCraftableList(const std::string& folder);

  const std::vector<Craftable*>& craftableList() const { return craftableList_; }  // sorted by id
  const std::vector<ResourceSpawn*>& resourcesList() const { return resourcesList_; }

  Craftable* GetCraftable(int id) const;
  /// Returns the recipe for this block or for another form of it, such as a lamp switched off.
  Craftable* GetCraftableFromBlock(int block) const;
  Craftable* GetWeaponById(int weaponId) const;
  const ResourceSpawn* GetResourceDefinition(int id) const;
  /// Rolls the drop of a destroyed block. Returns a resource id, or -1 for nothing.
  int GetResourceToSpawn(int block) const;

 private:
  struct Drop {
    int resource;
    float probability;
  };
  void Add(RecipeFile& file);
  void Sort();
  void FindCosts(Craftable& recipe) const;
  void FindDrops(const std::map<std::string, int>& blocks);

  std::vector<std::shared_ptr<RecipeFile>> recipeFiles_;
  std::map<std::string, std::vector<std::shared_ptr<RecipeFile>>> extraFiles_;  // by folder
  std::string extraFolder_;  // the recipe folder last passed to AddCraftableList
  std::vector<std::shared_ptr<ResourceFile>> resourceFiles_;
  std::vector<Craftable*> craftableList_;
  std::vector<ResourceSpawn*> resourcesList_;
  std::map<int, Craftable*> craftableId_, blockToCraftable_;
  std::map<int, std::vector<Drop>> spawnForChecking_;  // drops, by block id
};
