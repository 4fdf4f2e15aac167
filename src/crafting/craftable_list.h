// The files that say what can be made and gathered. One file holds a family of recipes:
//
//   <recipes firstId="80" recipeCategory="FURNITURE">      content/crafting/recipes/home.xml
//     <recipe name="Stool" cost="2 Wood"/>
//     <recipe name="Lantern" cost="1 Iron, 1 Torch" unlockingQuestId="4"/>
//   </recipes>
//
// The first recipe has the family's first id, the next one the next. Inventories are stored with
// the ids: new recipes come at the end, and one that is given up leaves an empty <recipe/>.
//
//   <resources>                                            content/crafting/resources/
//     <resource id="0" name="Coal" image="crafting/icons/coal" from="8% Stone"/>
//   </resources>
#pragma once

#include <map>

#include "ports/craftable.h"

/// Something that is gathered.
struct ResourceSpawn {
  int id = -1;  // the inventory is stored with it
  std::string name;
  std::shared_ptr<engine::Sprite> image;
  /// The blocks that it falls out of, and how often. One block drops one thing at a time.
  std::vector<Amount> from;
  bool isSpawnByMob = false;  // what pets lay
  int timeLimit = 30;         // seconds between two eggs of one pet
  bool disableRandomSpawning = false, disableShowInResourcesPanel = false;
  bool isSeldom = false;  // most lands have none of those blocks: no wish is about it
  std::vector<std::string>
      missingIn;  // landscapes without those blocks: no quest asks for it there
  DESCRIBE(ResourceSpawn, void, id, name, image, from, isSpawnByMob, timeLimit,
           disableRandomSpawning, disableShowInResourcesPanel, isSeldom, missingIn)

  const std::shared_ptr<engine::Sprite>& GetImage() const { return image; }
  /// In the player's language.
  std::string Title() const;
};

struct RecipeFile : engine::DataRecord {
  int firstId = 0;
  Craftable::RecipeCategory recipeCategory = Craftable::RecipeCategory::OTHER;
  bool isListedFirst = false;  // its recipes stand before all others
  std::vector<Craftable> recipe;
  DESCRIBE(RecipeFile, void, firstId, recipeCategory, isListedFirst, recipe)
};
struct ResourceFile : engine::DataRecord {
  std::vector<ResourceSpawn> resource;
  DESCRIBE(ResourceFile, void, resource)
};

/// All that can be made and gathered. Ids that nothing has give none.
class CraftableList {
 public:
  /// Of the files in these folders. Blocks are looked up by Init.
  explicit CraftableList(std::string_view recipes = "crafting/recipes",
                         std::string_view resources = "crafting/resources");
  /// Finds the blocks, once the table of blocks is there. What has none is dropped. Blocks that are
  /// made become those of the category `craftable`.
  void Init();
  /// Brings the recipes of one more folder, in the place of those that the last call brought. Init
  /// comes after it.
  void AddCraftableList(const std::string& folder);

  const std::vector<Craftable*>& craftableList() const { return craftableList_; }  // by id
  const std::vector<ResourceSpawn*>& resourcesList() const { return resourcesList_; }

  Craftable* GetCraftable(int id) const;
  /// The one that places the block, or another shape of it.
  Craftable* GetCraftableFromBlock(int block) const;
  Craftable* GetWeaponById(int weaponId) const;
  const ResourceSpawn* GetResourceDefinition(int id) const;
  /// Draws what falls out of a destroyed block: a resource, or -1.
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
  std::map<std::string, std::vector<std::shared_ptr<RecipeFile>>> moreFiles_;  // by their folders
  std::string more_;                                                           // that is there
  std::vector<std::shared_ptr<ResourceFile>> resourceFiles_;
  std::vector<Craftable*> craftableList_;
  std::vector<ResourceSpawn*> resourcesList_;
  std::map<int, Craftable*> craftableId_, blockToCraftable_;
  std::map<int, std::vector<Drop>> spawnForChecking_;  // by the destroyed block
};
