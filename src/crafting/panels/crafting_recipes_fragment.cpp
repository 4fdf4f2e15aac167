/*
 * Lists the recipes as tiles and spreads the slow work of filling them over several frames.
 * UpdateCraftableList selects the recipes and resets filled_; FillTiles then continues from
 * filled_ on each frame until every listed recipe has its tile. Tile i stands for recipies_[i],
 * and the tiles are reused when the category changes. The code indexes craftingTabs by
 * currentTabIndex_ without a check, so there must be at least one tab.
 */
#include "crafting/panels/crafting_recipes_fragment.h"

#include "crafting/crafting_manager.h"
#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "screens/widgets/color_controller.h"

REGISTER_COMPONENT(CraftingRecipesFragment)

using Common::Managers::Manager;

namespace {
constexpr auto LastCategory = "lastOpenedCraftableCategory";

bool HasTabs() {
  return Gameplay::ModelManager::Of<Common::Managers::CraftingSettings>().AreCategoriesEnabled();
}

/// Returns the category that is open until the player chooses one: that of the recipes marked
/// `isListedFirst`, or -1 if there are none.
int FirstCategory() {
  const auto& recipes = Manager::Get<CraftingManager>().GetCraftableList();
  const auto first = std::ranges::find(recipes, true, &Craftable::isListedFirst);
  return first == recipes.end() ? -1 : int((*first)->recipeCategory);
}

/// Whether the player owns this step of a chain of upgrades, so that the list shows the next step
/// instead.
bool IsUpgraded(const Craftable& step) {
  // In a chain from A to B, owning one A hides A in favour of B. The last step has no upgradeable
  // successor and therefore stays in the list even when it is owned.
  const Craftable* next = Manager::Get<CraftingManager>().GetCraftable(step.upgradeId);
  return step.craftableType == Craftable::type::Upgradeable && next &&
         next->craftableType == Craftable::type::Upgradeable &&
         PlayerData::get().playerItems.GetCraftableCount(step.id) > 0;
}
}  // namespace

void CraftingRecipesFragment::OnCreated() {
  // The fallback applies while no choice is stored. A category that no tab has, such as -1,
  // matches nothing below and leaves the first tab open.
  const int last = engine::Store::GetInt(LastCategory, FirstCategory());
  for (std::size_t i = 0; i < craftingTabs.size(); ++i) {
    if (int(craftingTabs[i].category) == last) currentTabIndex_ = i;
    craftingTabs[i].button->clicked.Add(*this, [this, i] { ChangeTab(i); });
  }
  if (resourcesForAdsButton)
    resourcesForAdsButton->clicked.Add(*this, [this] { tab().GetResources(); });
}

void CraftingRecipesFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  CraftingPanel::Init(std::move(parameter));
  if (resourcesForAdsButton) resourcesForAdsButton->Owner().SetActive(tab().enableResourcesForAd());
  ShowTabs();
  UpdateCraftableList();
}

void CraftingRecipesFragment::ChangeTab(std::size_t index) {
  // Pressing the open tab again keeps the scroll position and the filled tiles.
  if (index == currentTabIndex_) return;
  currentTabIndex_ = index;
  engine::Store::Set(LastCategory, int(currentCategory()));
  // FillTiles may run out of time before it reaches every tile. Those left over would still show
  // recipes of the previous category if they weren't hidden first.
  for (const auto& tile : tiles_) tile->Owner().SetActive(false);
  scrollRect->SetPosition({0, 1});
  ShowTabs();
  UpdateCraftableList();
}

void CraftingRecipesFragment::ShowTabs() {
  tabsHolder->SetActive(HasTabs());
  using Color = ColorManager::ColorCategory;
  for (const auto& tab : craftingTabs)
    tab.button->Owner().Get<ColorController>()->SetCategory(
        tab.category == currentCategory() ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
  // The one width sets both sides of the square cells, so the grid has to be adjusted whenever the
  // tab changes.
  gridLayout->cellSize = engine::vec2(craftingTabs[currentTabIndex_].width);
}

// With tabs, only the open category counts. Without them, the recipes of all categories in
// craftingTabs share one list.
bool CraftingRecipesFragment::IsListed(const Craftable& recipe) const {
  const bool isInTab = HasTabs()
                           ? recipe.recipeCategory == currentCategory()
                           : std::ranges::find(craftingTabs, recipe.recipeCategory,
                                               &CraftingCategory::category) != craftingTabs.end();
  return isInTab && recipe.ShouldBeActive();
}

void CraftingRecipesFragment::UpdateCraftableList() {
  recipies_.clear();
  for (Craftable* recipe : Manager::Get<CraftingManager>().GetCraftableList()) {
    // Renewed for every recipe, also those of other categories, because the player may have
    // crafted a step since the last time.
    recipe->showInCraftableList = !IsUpgraded(*recipe);
    if (IsListed(*recipe)) recipies_.push_back(recipe);
  }
  // Moves the marked recipes to the front and keeps the order within both groups: if b and d are
  // marked, a b c d becomes b d a c.
  std::ranges::stable_partition(recipies_, &Craftable::isListedFirst);
  // Hides the surplus tiles: with 12 tiles and 9 recipes, those at 9 to 11. FillTiles overwrites
  // the ones before them.
  for (std::size_t i = recipies_.size(); i < tiles_.size(); ++i)
    tiles_[i]->Owner().SetActive(false);
  filled_ = 0;
  // Opening the panel for the first time is slow already, so OnFrame fills the tiles later.
  if (!tiles_.empty()) FillTiles();
}

void CraftingRecipesFragment::FillTiles() {
  constexpr double MaxSeconds = 0.004;
  const double start = engine::Clock::SinceStart();
  for (; filled_ < recipies_.size(); ++filled_) {
    // The time is checked between tiles, so one slow tile can exceed the 4 ms. filled_ keeps the
    // position for the next call.
    if (engine::Clock::SinceStart() - start > MaxSeconds) return;
    // All tiles before filled_ exist already, so at most one is missing here.
    if (filled_ == tiles_.size()) AddTile();
    FillTile(*tiles_[filled_], *recipies_[filled_]);
    tiles_[filled_]->Owner().SetActive(true);
  }
}

void CraftingRecipesFragment::AddTile() {
  engine::Object& tile = engine::Instantiate(tileTemplate->Owner(), &gridLayout->Owner());
  // The index is captured before push_back and is thus the new tile's own position. Looking the
  // recipe up at the click, not now, lets a reused tile open the entry that the current list has
  // there.
  tile.Get<engine::Button>()->clicked.Add(*this,
                                          [this, i = tiles_.size()] { tab().Open(*recipies_[i]); });
  tiles_.push_back(*tile.Get<CraftItem>());
}

void CraftingRecipesFragment::ShowNextQuest(CraftItem& tile, const Craftable& recipe) {
  const auto quests = Quests::get().QuestsThatOpen(recipe);
  // Takes the first quest that isn't passed, in the order given. If all are passed, the tile stays
  // as ShowCraftable left it.
  const auto next = std::ranges::find(quests, false, &OpeningQuest::Passed);
  if (next == quests.end()) return;
  tile.SetTextOnLock(next->ProgressText());
  tile.lockSprite->sprite = next->image;
  tile.lockSprite->SetEnabled(next->image != nullptr);
}

void CraftingRecipesFragment::FillTile(CraftItem& tile, Craftable& recipe) {
  const CraftableStatus status = recipe.status();
  tile.Owner().SetName(recipe.name);
  tile.ShowCraftable(recipe, status);
  // Comes after ShowCraftable so that the quest's text and image replace what that call put on the
  // lock. A tile without a lockSprite shows no quest.
  if (tile.Locked() && tile.lockSprite) ShowNextQuest(tile, recipe);
  // Every status other than Locked and NoResources gets craftableColor.
  tile.Owner().Get<engine::Image>()->color = status == CraftableStatus::Locked ? lockedColor
                                             : status == CraftableStatus::NoResources
                                                 ? missingColor
                                                 : craftableColor;
}
