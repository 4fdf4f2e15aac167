// The worlds that the shop sells, as the product model describes them. The player gets one into his
// list when he first enters it. Its files come with the game, as a folder or a package, or are
// fetched from a server (ports/world_server.h).
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "framework/managers/manager.h"
#include "worlds/storage/world_data.h"

/// What the product model says of a world.
struct DownloadWorld {
  std::string id, display_name;
  std::string shop_image;             // in content/
  std::string landscape;              // its key
  std::vector<std::string> textures;  // among its files; the first one is its tileset
  std::string world_cdn;              // where its package is fetched, if it doesn't lie in a folder
  std::string title, description;  // translation keys; `display_name` and `text` are the defaults
  std::string text;
  std::vector<Recipe> recepies;  // that its quests open
  int price = 0, quest_limit = 40, sort_order = 0;
  std::string timestamp;   // Unix seconds
  std::string tags;        // separated by commas
  int starting_world = 0;  // 1: that every player has
  DESCRIBE(DownloadWorld, void, id, display_name, shop_image, landscape, textures, world_cdn, title,
           description, text, recepies, price, quest_limit, sort_order, timestamp, tags,
           starting_world)

  bool HasTag(std::string_view tag) const;
};

class ShopWorlds : public Common::Managers::Manager {
 public:
  DESCRIBE(ShopWorlds, Manager)

  /// In the order of the shop.
  const std::vector<DownloadWorld>& All() const { return worlds_; }
  static bool IsBought(const DownloadWorld& world);
  /// Sees to it that the world is in the player's list, and fetches it if need be. `ready` isn't
  /// called if that fails: the player is told, and may try again.
  void DownloadWorldForPlayer(const DownloadWorld& world, std::function<void()> ready);

  void Init() override;

 private:
  engine::Routine Download(DownloadWorld world, std::function<void()> ready);
  std::vector<DownloadWorld> worlds_;
};
