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
/// Without a translation the filter's id is shown, such as MY_WORLDS.
std::string Caption(const WorldFilter& filter) {
  std::string text = filter.text();
  if (text != filter.id) return text;
  std::ranges::replace(text, '_', ' ');
  return FirstLetterUpper(engine::Utf::ToLower(text));
}
}  // namespace

void WorldsFragment::Init(std::shared_ptr<FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  if (oneTimeTitle) oneTimeTitle->SetActive(!engine::Store::GetInt(WAS_SHOWN));
  engine::Store::Set(WAS_SHOWN, 1);
  LoadFilters();
  OnFilterChange(selectedFilter_);
}

void WorldsFragment::LoadFilters() {
  for (const auto& [id, filter] : ZantheCraftModelDownloader::get().GetFilters()) {
    engine::Object& tab = engine::Instantiate(*filterPrefab, filterHolder.Get());
    tab.SetActive(true);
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
    element.Init(world);
    element.mainButton->clicked.Add(*this, [this, world] { OnWorldClick(world); });
    card.SetActive(true);
  }
}

std::vector<DownloadWorld> WorldsFragment::Sort(const std::string& filter) {
  auto worlds = Manager::Get<ShopWorlds>().All();
  if (filter == "ALL") return worlds;
  if (filter == "MY_WORLDS") {
    std::erase_if(worlds, [](const auto& world) { return !ShopWorlds::IsBought(world); });
    std::ranges::stable_sort(worlds, std::greater(), [](const auto& world) {
      return PlayerWorlds::GetTimeOfBuy(world.id);
    });
    return worlds;
  }
  const WorldFilter* wanted = ZantheCraftModelDownloader::get().GetFilter(filter);
  const std::string tag = wanted ? wanted->tag : "";
  std::erase_if(worlds, [&](const auto& world) { return !world.HasTag(tag); });
  // What the player doesn't have yet comes first, and then the newest.
  std::ranges::stable_sort(worlds, {}, [](const auto& world) {
    return std::pair(ShopWorlds::IsBought(world), -ToLong(world.timestamp, 0));
  });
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
  question->configureTitle = Popup::Text(world.title, world.display_name);
  question->configureMessage = [price = world.price](TranslateText& text) {
    const auto words = Common::Managers::TranslationsManager::GetText(
        "world.shop.question", "This world costs {0} {coin|coins}. You have:");
    Popup::Text("", Common::Utils::FillIn(words, price))(text);
    if (auto purse = engine::Load<engine::Template>("widgets/purse"))
      engine::Instantiate(*purse, text.Owner().Parent())
          .SetSiblingIndex(text.Owner().SiblingIndex() + 1);
  };
  question->configureLeftButton = Popup::Button("world.shop.cancel", "Cancel");
  question->configureRightButton =
      Popup::Button("world.shop.buy", "Buy", [this, world] { TryToBuy(world); });
  Manager::Get<StateMachineManager>().PushState<GenericPopupState>(question);
}

void WorldsFragment::TryToBuy(const DownloadWorld& world) {
  Manager::Get<StateMachineManager>().PopState();  // the question
  bool bought = false;
  SoftCurrency::get().TryToBuySomething(
      world.price,
      [&] {
        PlayerWorlds::OnWorldBought(world.id, world.price);
        bought = true;
      },
      {},
      [panel = engine::Ref(*this), world] {
        if (panel) panel->ShowBuyWindow(world);
      });
  if (bought) ChangeWorld(world);
}

void WorldsFragment::ChangeWorld(const DownloadWorld& world) {
  Manager::Get<ShopWorlds>().DownloadWorldForPlayer(world, [id = world.id] {
    auto& worlds = Manager::Get<SavedWorldManager>();
    if (worlds.CanReturnToGame() && worlds.GetCurrentWorld().uniqueId == id) {
      worlds.OnPlayWorld(id);
      return ReturnToPlay();
    }
    SaveWorldCheckState::AskBeforeLeaving(
        [id](bool save) { Manager::Get<SavedWorldManager>().ChangeWorld(id, save); });
  });
}

}  // namespace States
