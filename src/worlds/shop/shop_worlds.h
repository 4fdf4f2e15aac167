// The worlds that the shop sells. They are described in the product model, and their files come
// with the game; the player gets one into his list when he first enters it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/managers/manager.h"
#include "worlds/storage/world_data.h"

/// What the product model says of a world.
struct DownloadWorld {
  std::string id, display_name;
  std::string shop_image;          // in content/
  std::string landscape;           // its key
  std::string title, description;  // translation keys; `display_name` and `text` are the defaults
  std::string text;
  std::vector<Recipe> recepies;  // that its quests open
  int price = 0, quest_limit = 40, sort_order = 0;
  std::string timestamp;   // Unix seconds
  std::string tags;        // separated by commas
  int starting_world = 0;  // 1: that every player has
  DESCRIBE(DownloadWorld, void, id, display_name, shop_image, landscape, title, description, text,
           recepies, price, quest_limit, sort_order, timestamp, tags, starting_world)

  bool HasTag(std::string_view tag) const;
};

class ShopWorlds : public Common::Managers::Manager {
 public:
  DESCRIBE(ShopWorlds, Manager)

  /// In the order of the shop.
  const std::vector<DownloadWorld>& All() const { return worlds_; }
  static bool IsBought(const DownloadWorld& world);
  /// The world can be played: it is in the player's list, or its files are here.
  static bool IsThere(const DownloadWorld& world);
  /// Sees to it that the world is in the player's list.
  static void AddToPlayersWorlds(const DownloadWorld& world);

  void Init() override;

 private:
  std::vector<DownloadWorld> worlds_;
};
