/*
 * Replaces the choice of fish, the equipment and the rewards with fixed answers, while
 * FishingManager still runs the throw, the wait and the fight. A win therefore ends in the Reward
 * below, which gives one resource and shows a toast, and touches no records, quests or
 * achievements.
 */
#include "framework/config/translations_manager.h"
#include "minigames/fishing/fishing_manager.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "screens/popups/toast_manager.h"

using namespace std::string_literals;

/// Simplified fishing without a collection: the fish is always the same and can't escape. It is for
/// editions that are about something else.
class FishingSimpleManager : public FishingManager {
 public:
  static constexpr int FISH = 58;  // the resource id
  DESCRIBE(FishingSimpleManager, FishingManager)

  FishingRodQuality rod() const override { return FishingRodQuality::Normal; }
  FishingUpgrades upgrades() const override { return {}; }
  bool HasCollection() const override { return false; }
  bool isTutorialFinished() const override { return true; }
  bool isTutorialPopupFinished() const override { return true; }

 protected:
  // Needed because the base class answers with isTutorialFinished, which is true here and would
  // let fish escape.
  bool CanBreakFree() const override { return false; }
  // Dereferenced without a check, so the table must contain FirstFish.
  const Fish& ChooseFish() const override { return *fishes().Find(FirstFish); }
  void Reward(Catch& caught) override {
    PlayerData::get().playerItems.AddResource(FISH, 1);
    caught.given.emplace_back(FISH, 1);
    std::string text =
        Common::Managers::TranslationsManager::GetText("fishing.received", "Received {0} (x{1})");
    // Each placeholder is 3 characters long and is replaced once, so a title of "Fish" gives
    // "Received Fish (x1)". A translation may reorder the placeholders or leave one out.
    for (const auto& [placeholder, value] :
         {std::pair("{0}", CraftingCatalogue::get().GetResourceTitle(FISH)),
          std::pair("{1}", "1"s)})
      if (const auto at = text.find(placeholder); at != text.npos) text.replace(at, 3, value);
    Get<ToastManager>().ShowToast(text, 4);
  }
};
REGISTER_COMPONENT(FishingSimpleManager)
