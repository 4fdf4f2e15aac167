#pragma once

#include "engine/canvas/button.h"
#include "framework/states/fragment.h"
#include "worlds/shop/world_shop_element.h"

namespace States {

/// The worlds of the shop, with filters. It is a panel of the menu, and most of the shop's screen.
class WorldsFragment : public Fragment {
 public:
  static constexpr const char* WAS_SHOWN = "was_world_shop_shown";

  engine::Ref<engine::Object> worldPrefab, filterPrefab;  // switched off in the view
  engine::Ref<engine::Object> scrollHolder, filterHolder;
  engine::Ref<engine::Object> oneTimeTitle;  // only for who sees the shop for the first time
  DESCRIBE(WorldsFragment, Fragment, worldPrefab, filterPrefab, scrollHolder, filterHolder,
           oneTimeTitle)
  REQUIRED(worldPrefab, filterPrefab, scrollHolder, filterHolder)

  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  void UpdateFragment() override { OnFilterChange(selectedFilter_); }

 private:
  void LoadFilters();
  void OnFilterChange(const std::string& id);
  /// The worlds that a filter shows, in its order.
  static std::vector<DownloadWorld> Sort(const std::string& filter);

  void OnWorldClick(const DownloadWorld& world);
  void ShowBuyWindow(const DownloadWorld& world);
  void TryToBuy(const DownloadWorld& world);
  void ChangeWorld(const DownloadWorld& world);

  std::string selectedFilter_ = "ALL";
};

}  // namespace States
