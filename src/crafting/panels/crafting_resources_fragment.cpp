#include "crafting/crafting_manager.h"
#include "crafting/panels/counted_item.h"
#include "crafting/panels/crafting_fragment.h"
#include "engine/canvas/button.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "quests/quests.h"
#include "screens/popups/toast_manager.h"

using Common::Managers::Manager;

namespace {

/// The strip that counts what the player gathered.
class CraftingResourcesFragment : public CraftingPanel {
 public:
  engine::Ref<CountedItem> resourcesTemplate;  // switched off in the view, and copied from there
  engine::Ref<engine::Object> resourcesListParent;
  DESCRIBE(CraftingResourcesFragment, CraftingPanel, resourcesTemplate, resourcesListParent)
  REQUIRED(resourcesTemplate, resourcesListParent)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    CraftingPanel::Init(std::move(parameter));
    if (resourcesList_.empty())
      for (const auto& resource : Manager::Get<CraftingManager>().GetResourcesList(true))
        AddTile(resource.id);
    UpdateFragment();
  }

  void UpdateFragment() override {
    for (const auto& [id, tile] : resourcesList_) {
      const int owned = std::max(PlayerData::get().playerItems.GetResourcesCount(id), 0);
      tile->Show(CraftingCatalogue::get().GetResourceImage(id), "x" + std::to_string(owned),
                 Quests::get().IsThisResourceNotified(id));
      tile->image->color.a = owned ? 1 : 0.4f;
    }
  }

 private:
  void AddTile(int id) {
    engine::Object& tile = engine::Instantiate(resourcesTemplate->Owner(), resourcesListParent);
    tile.SetActive(true);
    tile.Get<engine::Button>()->clicked.Add(*this, [] {
      Manager::Get<ToastManager>().ShowToast(Common::Managers::TranslationsManager::GetText(
          "crafting.yourResources", "These are your resources"));
    });
    resourcesList_.emplace_back(id, *tile.Get<CountedItem>());
  }

  std::vector<std::pair<int, engine::Ref<CountedItem>>> resourcesList_;  // with their ids
};
REGISTER_COMPONENT(CraftingResourcesFragment)

}  // namespace
