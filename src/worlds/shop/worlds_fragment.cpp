/*
 * Lists the shop's worlds as cards below a row of filter tabs, and leads from a click on a card to
 * entering the world. Init creates the tabs and shows the selected filter, and OnFilterChange
 * rebuilds the cards in the order that Sort returns. A click on an owned world goes straight to
 * ChangeWorld; for others ShowBuyWindow and TryToBuy come first. The sorting methods work on
 * copies, so the list in ShopWorlds keeps its order.
 */
#include "worlds/shop/worlds_fragment.h"

#include <algorithm>

#include "common/core/conversions.h"
#include "common/core/fill_in.h"
#include "economy/product_model.h"
#include "engine/core/utf.h"
#include "engine/store/store.h"
#include "framework/config/translate_text.h"
#include "framework/config/translations_manager.h"
#include "ports/soft_currency.h"
#include "screens/play/play.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/widgets/color_controller.h"
#include "worlds/screens/save_world_check_state.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::TranslationsManager;
using Popup = GenericPopupStateStartParameter;

REGISTER_COMPONENT(WorldsFragment)

namespace {
/// Returns the text of a filter's tab. A filter without a text gets one from its id: MY_WORLDS
/// becomes "My worlds".
std::string Caption(const WorldFilter& filter) {
  std::string text = filter.text();
  if (text != filter.id) return text;
  std::ranges::replace(text, '_', ' ');
  return FirstLetterUpper(engine::Utf::ToLower(text));
}

std::int32_t TimeOfBuy(const DownloadWorld& world) { return PlayerWorlds::GetTimeOfBuy(world.id); }
// A world without a usable timestamp counts as 0 and so comes after those with a date.
std::int64_t ServerTime(const DownloadWorld& world) { return ToLong(world.timestamp, 0); }

// Sorts by `key`, largest first. Worlds with equal keys keep their order, so prices of 50, 80 and
// 50 give the 80 and then both 50s as they stood.
WorldsFragment::Offers Descending(WorldsFragment::Offers worlds, const auto& key) {
  std::ranges::stable_sort(worlds, std::greater(), key);
  return worlds;
}

/// Appends those of the first `count` worlds of `toAdd` that aren't in the list yet.
void AddToListRestricted(WorldsFragment::Offers& list, const WorldsFragment::Offers& toAdd,
                         std::size_t count = SIZE_MAX) {
  // `count` limits the worlds that are looked at, not those that are added: with a count of 2 and
  // the worlds A, B and C, of which A is listed already, only B is appended.
  for (std::size_t i = 0; i < std::min(count, toAdd.size()); ++i)
    if (std::ranges::find(list, toAdd[i].id, &DownloadWorld::id) == list.end())
      list.push_back(toAdd[i]);
}
}  // namespace

void WorldsFragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  // This must be read before the parameter is moved away below. No parameter counts as not coming
  // from the pause menu.
  initFromPause_ = parameter && parameter->pauseState;
  Fragment::Init(std::move(parameter));
  if (oneTimeTitle) oneTimeTitle->SetActive(!engine::Store::GetInt(WAS_SHOWN));
  // Stored after the test above, so the title is visible the first time and hidden from then on.
  engine::Store::Set(WAS_SHOWN, 1);
  LoadFilters();
  OnFilterChange(selectedFilter_);
}

void WorldsFragment::LoadFilters() {
  for (const auto& [id, filter] : ZantheCraftModelDownloader::get().GetFilters()) {
    engine::Object& tab = engine::Instantiate(*filterPrefab, filterHolder.Get());
    tab.SetActive(true);
    // OnFilterChange recognises the selected tab by this name.
    tab.SetName(id);
    tab.GetInChildren<engine::Text>()->text = Caption(filter);
    tab.Get<engine::Button>()->clicked.Add(*this, [this, id] { OnFilterChange(id); });
  }
}

void WorldsFragment::OnFilterChange(const std::string& id) {
  using Color = ColorManager::ColorCategory;
  selectedFilter_ = id;
  for (engine::Object* tab : filterHolder->Children())
    if (auto* color = tab->Get<ColorController>())
      color->SetCategory(tab->Name() == id ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
  for (engine::Object* card : scrollHolder->Children()) engine::Destroy(card);
  for (const auto& world : Sort(id)) {
    engine::Object& card = engine::Instantiate(*worldPrefab, scrollHolder.Get());
    card.SetName(world.id);
    auto& element = *card.Get<WorldShopElement>();
    // A starting world without a picture in the catalogue gets the fragment's own `starterImage`.
    const bool isStarter = world.isStartingWorld() && world.shop_image.empty();
    element.Init(world, isStarter ? starterImage : engine::Load<engine::Sprite>(world.shop_image));
    // The handler keeps a copy of the world, because the list from Sort is gone after the loop.
    element.mainButton->clicked.Add(*this, [this, world] { OnWorldClick(world); });
    card.SetActive(true);
  }
}

WorldsFragment::Offers WorldsFragment::Sort(const std::string& filter) {
  // These ids have fixed meanings and are tested first, so the tag of a catalogue filter with such
  // an id is ignored.
  if (filter == "ALL") return Manager::Get<ShopWorlds>().All();
  if (filter == "MY_WORLDS" || filter == "MY WORLDS") return SortMyWorlds();
  if (filter == "FEATURED") return SortAll();
  const WorldFilter* selected = ZantheCraftModelDownloader::get().GetFilter(filter);
  return SortByTag(selected ? selected->tag : "");
}

WorldsFragment::Offers WorldsFragment::SortMyWorlds() {
  Offers worlds = Manager::Get<ShopWorlds>().All();
  std::erase_if(worlds, [](const auto& world) { return !ShopWorlds::IsBought(world); });
  // The latest purchase comes first.
  return Descending(std::move(worlds), TimeOfBuy);
}

// Returns the worlds with this tag that the player owns, or those he doesn't own, in the shop's
// order.
WorldsFragment::Offers WorldsFragment::FilterTag(std::string_view tag, bool bought) {
  Offers worlds = Manager::Get<ShopWorlds>().All();
  std::erase_if(worlds, [&](const auto& world) {
    return !world.HasTag(tag) || ShopWorlds::IsBought(world) != bought;
  });
  return worlds;
}

// Puts the worlds still for sale before the owned ones, each group with the latest published
// first. If A (time 100) and C (200) are for sale and B (300) is owned, the order is C, A, B.
WorldsFragment::Offers WorldsFragment::SortByTag(std::string_view tag) {
  Offers worlds = Descending(FilterTag(tag, false), ServerTime);
  AddToListRestricted(worlds, Descending(FilterTag(tag, true), ServerTime));
  return worlds;
}

// Builds the featured list: one popular world, up to two new ones, the player's own worlds, the
// other popular and new ones, and then the rest. A world that fits several groups appears once, at
// its first place.
WorldsFragment::Offers WorldsFragment::SortAll() {
  // At most this many new worlds are listed before the worlds that the player owns.
  constexpr std::size_t NewInFront = 2;
  Offers popular = Descending(FilterTag("popular", false), &DownloadWorld::price);
  // Owned popular worlds are used only if none is left to buy.
  if (popular.empty()) popular = Descending(FilterTag("popular", true), TimeOfBuy);
  Offers fresh = Descending(FilterTag("new", false), ServerTime);
  // With fewer than two new worlds for sale, owned ones fill up the list. It may then hold more
  // than two, which the count below cuts off for the front.
  if (fresh.size() < NewInFront)
    AddToListRestricted(fresh, Descending(FilterTag("new", true), TimeOfBuy));
  Offers worlds;
  AddToListRestricted(worlds, popular, 1);
  // If the popular world above is also one of the first two new ones, only one new world is added
  // here.
  AddToListRestricted(worlds, fresh, NewInFront);
  // The last group holds the whole catalogue, so no world is missing from the result.
  for (const Offers& rest :
       {SortMyWorlds(), popular, fresh, Descending(Manager::Get<ShopWorlds>().All(), ServerTime)})
    AddToListRestricted(worlds, rest);
  return worlds;
}

void WorldsFragment::OnWorldClick(const DownloadWorld& world) {
  if (ShopWorlds::IsBought(world))
    ChangeWorld(world);
  else
    ShowBuyWindow(world);
}

void WorldsFragment::ShowBuyWindow(const DownloadWorld& world) {
  auto question = std::make_shared<Popup>();
  question->configureTitle = Popup::Text("", world.Title());
  question->configureMessage = [price = world.price](TranslateText& text) {
    const auto message =
        TranslationsManager::GetText("world.shop.question", "Do you want to buy this world?") +
        "\n" +
        TranslationsManager::GetText("world.shop.price", "It costs {0} {coin|coins}. You have:");
    Popup::Text("", Common::Utils::FillIn(message, price))(text);
    // The purse goes directly below the message in the order of siblings: with the text at index 2
    // it gets index 3. If its template can't be loaded, the popup does without it.
    if (auto purse = engine::Load<engine::Template>("widgets/purse"))
      engine::Instantiate(*purse, text.Owner().Parent())
          .SetSiblingIndex(text.Owner().SiblingIndex() + 1);
  };
  question->configureLeftButton = Popup::Button("world.shop.cancel", "CANCEL");
  question->configureRightButton =
      Popup::Button("world.shop.buy", "BUY", [this, world] { TryToBuy(world); });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

void WorldsFragment::TryToBuy(const DownloadWorld& world) {
  Manager::Get<StateMachineManager>().PopState();  // closes the popup that asked whether to buy
  bool bought = false;
  SoftCurrency::get().TryToBuySomething(
      world.price,
      [&] {
        // This callback refers to local variables, so it depends on being called before
        // TryToBuySomething returns.
        PlayerWorlds::OnWorldBought(world.id, world.price);
        bought = true;
      },
      {},
      [panel = engine::Ref(*this), world] {
        // The reference is tested because the fragment may be gone when this callback runs.
        if (panel) panel->ShowBuyWindow(world);
      });
  if (bought) ChangeWorld(world);
}

void WorldsFragment::ChangeWorld(const DownloadWorld& world) {
  // The callback may run long after this call, when a download ends, so it captures the id and the
  // flag by value and not the fragment.
  Manager::Get<ShopWorlds>().DownloadWorldForPlayer(world, [id = world.id, asks = initFromPause_] {
    auto& worlds = Manager::Get<SavedWorldManager>();
    // For the world that is already loaded, play simply goes on, with no question about saving.
    if (worlds.CheckIfCurrentAndValid(id)) {
      worlds.OnPlayWorld(id);
      return ReturnToPlay();
    }
    // Without the question, a loaded world is saved, and if none is loaded there is nothing to
    // save.
    if (!asks) return worlds.ChangeWorld(id, worlds.GetLoadedWorld() != nullptr);
    SaveWorldCheckState::AskBeforeLeaving(
        [id](bool save) { Manager::Get<SavedWorldManager>().ChangeWorld(id, save); });
  });
}

}  // namespace States
