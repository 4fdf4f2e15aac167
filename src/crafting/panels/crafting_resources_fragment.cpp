/*
 * Builds the strip of resources step by step. Init fetches the list, OnFrame adds tiles until each
 * resource has one, and UpdateFragment writes the current counts into the tiles that exist so far.
 * Tile i stands for resources_[i], so there must never be more tiles than resources.
 */
#include "crafting/crafting_manager.h"
#include "crafting/panels/counted_item.h"
#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "screens/popups/toast_manager.h"

using Common::Managers::Manager;

namespace {

/// The strip that shows how many of each resource the player has.
class CraftingResourcesFragment : public CraftingPanel {
 public:
  engine::Ref<CountedItem> resourcesTemplate;  // inactive; copied for each resource
  engine::Ref<engine::Object> resourcesListParent;
  DESCRIBE(CraftingResourcesFragment, CraftingPanel, resourcesTemplate, resourcesListParent)
  REQUIRED(resourcesTemplate, resourcesListParent)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    CraftingPanel::Init(std::move(parameter));
    // Tiles from an earlier Init are kept and matched to the new list by position.
    resources_ = Manager::Get<CraftingManager>().GetResourcesList(true);
    UpdateFragment();
  }

  void OnFrame() override {
    constexpr std::size_t MaxPerFrame = 8;  // uploading the icons to the graphics card takes time
    if (tiles_.size() == resources_.size()) return;
    // With 20 resources, three frames add 8, 8 and 4 tiles.
    const std::size_t end = std::min(tiles_.size() + MaxPerFrame, resources_.size());
    while (tiles_.size() < end) AddTile();
    // The new tiles are bare copies of the template until this call fills them.
    UpdateFragment();
  }

  void UpdateFragment() override {
    for (std::size_t i = 0; i < tiles_.size(); ++i) {
      const int id = resources_[i].id;
      // A negative count is shown as 0 and also counts as not owned for the fading below.
      const int owned = std::max(PlayerData::get().playerItems.GetResourcesCount(id), 0);
      tiles_[i]->Show(CraftingCatalogue::get().GetResourceImage(id), "x" + std::to_string(owned),
                      Quests::get().IsThisResourceNotified(id));
      // Resources the player lacks stay in the strip but are faded.
      tiles_[i]->image->color.a = owned ? 1 : 0.4f;
    }
  }

 private:
  void AddTile() {
    engine::Object& tile = engine::Instantiate(resourcesTemplate->Owner(), resourcesListParent);
    tile.SetActive(true);
    tile.Get<engine::Button>()->clicked.Add(*this, [] {
      Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
          "crafting.yourResources", "These are your resources"));
    });
    tiles_.push_back(*tile.Get<CountedItem>());
  }

  std::vector<Resource> resources_;  // the resources that the strip shows
  std::vector<engine::Ref<CountedItem>> tiles_;
};
REGISTER_COMPONENT(CraftingResourcesFragment)

}  // namespace
