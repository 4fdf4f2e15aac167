// The worlds that the shop sells, as the product model describes them. A world joins the player's
// list when he first enters it. Its files come with the game, as a folder or a package, or are
// downloaded from a server (ports/world_server.h).
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "framework/managers/manager.h"
#include "worlds/storage/world_data.h"

/// A world on offer in the world shop, as the product catalogue (product_model.h) describes it.
struct DownloadWorld {
  std::string id, display_name;
  std::string shop_image;  // the picture on the world's shop card, as a path in content/
  std::string landscape;   // the key of the world's Landscape; empty uses the scene's landscape
  std::string
      terrain_generator_file;         // the world's file of terrain settings; empty means "terrain"
  std::vector<std::string> textures;  // the world's texture files; the first one is its tileset
  /// The address that the world's package is downloaded from, if content/ has no folder for it.
  std::string world_cdn;
  /// Translation keys, for which `display_name` and `text` are the English texts.
  std::string title, description;
  std::string text;
  std::vector<Recipe> recepies;     // the recipes that the world's quests unlock
  std::vector<WildAnimal> animals;  // the world's wild animals; empty: those of its landscape
  std::string start_pos;  // the player's spawn point, "x,y,z"; if empty, the game searches for one
  float start_rot = 0;    // the player's yaw at `start_pos`, in degrees
  int price = 0, quest_limit = 40, sort_order = 0;
  std::string timestamp;   // when the world was published, in Unix seconds
  std::string tags;        // the world's tags, such as "new", separated by commas
  int starting_world = 0;  // 1 if this is the starting world, which every player owns
  DESCRIBE(DownloadWorld, void, id, display_name, shop_image, landscape, terrain_generator_file,
           textures, world_cdn, title, description, text, recepies, animals, start_pos, start_rot,
           price, quest_limit, sort_order, timestamp, tags, starting_world)

  bool isStartingWorld() const { return starting_world == 1; }
  bool HasTag(std::string_view tag) const;
  /// Returns `start_pos` as a position; none unless it holds three numbers.
  std::optional<engine::vec3> GetStartVector() const;
  // The card's texts in the player's language, with defaults for an entry that has none.
  std::string Title() const;
  std::string Description() const;
};

class ShopWorlds : public Common::Managers::Manager {
 public:
  DESCRIBE(ShopWorlds, Manager)

  /// All worlds of the world shop, sorted by `sort_order`.
  const std::vector<DownloadWorld>& All() const { return worlds_; }
  static bool IsBought(const DownloadWorld& world);
  /// Adds the world to the player's list if it isn't there, downloading it if necessary, and then
  /// calls `ready`. If the download fails, a popup offers to try again instead.
  void DownloadWorldForPlayer(const DownloadWorld& world, std::function<void()> ready);

  void Init() override;

 private:
  /// Makes `entries` the shop's list of worlds, and updates the records of those that are in the
  /// player's list of worlds.
  void ParseAndDownloadable(std::vector<DownloadWorld> entries);
  engine::Routine Download(DownloadWorld world, std::function<void()> ready);
  std::vector<DownloadWorld> worlds_;
};
