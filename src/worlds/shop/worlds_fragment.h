#pragma once

#include "engine/canvas/button.h"
#include "framework/states/fragment.h"
#include "worlds/shop/world_shop_element.h"

namespace States {

/// The grid of the shop's worlds, with filter tabs. Both the menu and WorldShopState show it.
class WorldsFragment : public Fragment {
 public:
  static constexpr const char* WAS_SHOWN = "was_world_shop_shown";

  engine::Ref<engine::Object> worldPrefab, filterPrefab;  // inactive originals to copy
  engine::Ref<engine::Object> scrollHolder, filterHolder;
  engine::Ref<engine::Object> oneTimeTitle;  // shown only the first time the shop opens
  std::shared_ptr<engine::Sprite>
      starterImage;  // the starting world's picture, if its shop entry has none
  DESCRIBE(WorldsFragment, Fragment, worldPrefab, filterPrefab, scrollHolder, filterHolder,
           oneTimeTitle, starterImage)
  REQUIRED(worldPrefab, filterPrefab, scrollHolder, filterHolder)

  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  void UpdateFragment() override { OnFilterChange(selectedFilter_); }

  using Offers = std::vector<DownloadWorld>;
  /// The worlds that a filter shows, in its order. "ALL", "MY_WORLDS" (or "MY WORLDS") and
  /// "FEATURED" are built in; any other id shows the worlds with that filter's tag.
  static Offers Sort(const std::string& filter);

 private:
  /// The player's worlds, the latest purchase first.
  static Offers SortMyWorlds();
  /// The worlds with the tag, newest first; those that the player owns come last.
  static Offers SortByTag(std::string_view tag);
  /// All worlds in the order of the filter "FEATURED": the most expensive popular one, two new
  /// ones, the player's own, and then the rest.
  static Offers SortAll();
  static Offers FilterTag(std::string_view tag, bool bought);

  void LoadFilters();
  void OnFilterChange(const std::string& id);

  void OnWorldClick(const DownloadWorld& world);
  void ShowBuyWindow(const DownloadWorld& world);
  void TryToBuy(const DownloadWorld& world);
  void ChangeWorld(const DownloadWorld& world);

  std::string selectedFilter_ = "ALL";
  bool initFromPause_ = false;  // the fragment is a tab of the menu, not the shop's screen
};

}  // namespace States
