// The menu's tab for blueprints. It works like the crafting tab, but each blueprint is locked until
// the player pays tickets for it.
#include "common/core/fill_in.h"
#include "crafting/crafting_manager.h"
#include "crafting/panels/blueprint_unlocks.h"
#include "crafting/panels/crafting_recipes_fragment.h"
#include "crafting/panels/needed_items.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/tickets_manager.h"
#include "player/inventory/tickets_module.h"
#include "player/progress/progress_counter.h"
#include "player/progress/progress_manager.h"
#include "screens/popups/generic_popup_state.h"

using Common::Managers::Manager, Common::Managers::StateMachineManager;
using Common::Managers::TicketsModule, Common::Managers::TranslationsManager;
using Common::Utils::FillIn;

namespace {

class TicketsTab : public States::FragmentTab {
 public:
  DESCRIBE(TicketsTab, FragmentTab)
  bool Offered(const States::PauseState&) const override {
    return Gameplay::ModelManager::Of<Common::Managers::CraftingSettings>().AreBlueprintsEnabled();
  }
};
REGISTER_COMPONENT(TicketsTab)

class TicketsFragment : public CraftingFragment {
 public:
  DESCRIBE(TicketsFragment, CraftingFragment)
};
REGISTER_COMPONENT(TicketsFragment)

/// A blueprint's tile. While the blueprint is locked, the tile shows what it will take to craft it,
/// and a button that unlocks it for tickets.
class TicketCraftItem : public CraftItem {
 public:
  engine::Ref<engine::Button> buyWithTicketsButton;
  engine::Ref<engine::Text> price;
  engine::Ref<CountedItem> neededItem;  // inactive; copied for each ingredient
  DESCRIBE(TicketCraftItem, CraftItem, buyWithTicketsButton, price, neededItem)
  REQUIRED(buyWithTicketsButton, price, neededItem)

  int id = -1;

  static int ticketsForUnlock() {
    return Gameplay::ModelManager::Of<TicketsModule>().GetBlueprintUnlockPrice();
  }
  void OnCreated() override {
    buyWithTicketsButton->clicked.Add(*this, [this] { OnUnlockBlueprint(); });
  }
  void ShowNeeded(const Craftable& recipe) {
    needed_.Show(recipe, *neededItem, *neededItem->Owner().Parent());
  }

 private:
  NeededItems needed_;

  void OnUnlockBlueprint() {
    const int cost = ticketsForUnlock();
    auto& tickets = Manager::Get<TicketsManager>();
    if (tickets.ownedTickets() < cost)
      return tickets.OnAddTickets([tile = engine::Ref(*this)] {
        if (tile) tile->OnUnlockBlueprint();
      });
    using Popup = States::GenericPopupStateStartParameter;
    auto question = std::make_shared<Popup>();
    question->configureMessage =
        Popup::Text("", FillIn(TranslationsManager::GetText(
                                   "unlock.blueprint.for.tickets",
                                   "Do you want to unlock blueprint for {0} {ticket|tickets}?"),
                               cost));
    question->configureLeftButton = Popup::Button("menu.cancel", "Cancel");
    question->configureRightButton = Popup::Button("menu.ok", "OK", [id = id, cost] {
      Manager::Get<TicketsManager>().Spend(cost,
                                           [id] { BlueprintUnlocks::get().UnlockBlueprint(id); });
      // Closes the popup, which also refreshes the menu below it.
      Manager::Get<StateMachineManager>().PopState();
    });
    Manager::Get<StateMachineManager>().PushState<States::GenericPopupState>(question);
  }
};
REGISTER_COMPONENT(TicketCraftItem)

class TicketsRecipesFragment : public CraftingRecipesFragment {
 public:
  DESCRIBE(TicketsRecipesFragment, CraftingRecipesFragment)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    // IsUnlocked gives away the first few blueprints that it is called for. It is called here in
    // the order of the list, so that the free blueprints are always the first ones in the list.
    for (const Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList())
      if (recipe->recipeCategory == Craftable::RecipeCategory::BLUEPRINT)
        BlueprintUnlocks::get().IsUnlocked(recipe->id);
    CraftingRecipesFragment::Init(std::move(parameter));
  }

 protected:
  void FillTile(CraftItem& tile, Craftable& recipe) override {
    CraftingRecipesFragment::FillTile(tile, recipe);
    // A blueprint that quests still lock isn't for sale, because it couldn't be crafted yet.
    const bool locked = recipe.status() != CraftableStatus::Locked &&
                        !BlueprintUnlocks::get().IsUnlocked(recipe.id);
    auto& plan = static_cast<TicketCraftItem&>(tile);
    if (locked) {
      plan.ShowNeeded(recipe);
      tile.HideCount();
      tile.Owner().Get<engine::Image>()->color = lockedColor;
    }
    tile.Lock(locked);
    tile.Owner().Get<engine::Button>()->interactable = !locked;
    plan.id = recipe.id;
    plan.price->text = std::to_string(TicketCraftItem::ticketsForUnlock());
  }
};
REGISTER_COMPONENT(TicketsRecipesFragment)

/// Shows the player's level and statistics, and a button to get more tickets.
class TicketsPanelFragment : public CraftingPanel {
 public:
  engine::Ref<engine::Image> prestigeProgress;
  engine::Ref<engine::Text> prestigeLevel, minigamesPlayed, blueprintsFilled, craftedItems;
  engine::Ref<engine::Button> addTicketsButton;
  DESCRIBE(TicketsPanelFragment, CraftingPanel, prestigeProgress, prestigeLevel, minigamesPlayed,
           blueprintsFilled, craftedItems, addTicketsButton)
  REQUIRED(prestigeProgress, prestigeLevel, minigamesPlayed, blueprintsFilled, craftedItems,
           addTicketsButton)

  void OnCreated() override {
    addTicketsButton->clicked.Add(*this, [] { Manager::Get<TicketsManager>().OnAddTickets(); });
  }
  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    CraftingPanel::Init(std::move(parameter));
    UpdateFragment();
  }
  void UpdateFragment() override {
    const auto& progress = Manager::Get<ProgressManager>();
    prestigeLevel->text = std::to_string(progress.level());
    prestigeProgress->fillAmount =
        float(progress.experience()) / float(progress.experienceNeededToNextLevel());
    auto count = [](engine::Text& text, Countables countable) {
      text.text = std::to_string(ProgressCounter::get()->GetCountFor(countable));
    };
    count(*minigamesPlayed, Countables::MINIGAMES_PLAYED);
    count(*blueprintsFilled, Countables::BLUEPRINTS_FINISHED);
    count(*craftedItems, Countables::ITEMS_CRAFTED);
  }
};
REGISTER_COMPONENT(TicketsPanelFragment)

}  // namespace
