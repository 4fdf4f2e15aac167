#include "framework/config/translations_manager.h"
#include "minigames/fishing/fishing_manager.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "screens/popups/toast_manager.h"

using namespace std::string_literals;

/// Fishing as a pastime: always the same fish, which nobody can lose, and nothing to collect. For
/// games that are about something else.
class FishingSimpleManager : public FishingManager {
 public:
  static constexpr int FISH = 58;  // the resource
  DESCRIBE(FishingSimpleManager, FishingManager)

  FishingRodQuality rod() const override { return FishingRodQuality::Normal; }
  FishingUpgrades upgrades() const override { return {}; }
  bool HasCollection() const override { return false; }
  bool isTutorialFinished() const override { return true; }
  bool isTutorialPopupFinished() const override { return true; }

 protected:
  bool CanBreakFree() const override { return false; }
  const Fish& ChooseFish() const override { return *fishes().Find(FirstFish); }
  void Reward(Catch& caught) override {
    PlayerData::get().playerItems.AddResource(FISH, 1);
    caught.given.emplace_back(FISH, 1);
    std::string words =
        Common::Managers::TranslationsManager::GetText("fishing.received", "Received {0} (x{1})");
    for (const auto& [mark, value] :
         {std::pair("{0}", CraftingCatalogue::get().GetResourceTitle(FISH)),
          std::pair("{1}", "1"s)})
      if (const auto at = words.find(mark); at != words.npos) words.replace(at, 3, value);
    Get<ToastManager>().ShowToast(words, 4);
  }
};
REGISTER_COMPONENT(FishingSimpleManager)
