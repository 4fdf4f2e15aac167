/*
 * Fills the menu's fish collection and keeps its selection. Init makes a tile for each fish, and
 * UpdateFragment then refreshes the tiles and the counters and ends in Choose, which a click on a
 * tile also calls. Tiles and fish are matched by index and the selection by address, so the table
 * must keep its order and its place in memory while the fragment lives.
 */
#include "minigames/fishing/collections_fragment.h"

#include "crafting/crafting_manager.h"
#include "crafting/panels/crafting_fragment.h"
#include "engine/core/log.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "minigames/fishing/fish_catched_stats.h"
#include "minigames/fishing/fishing_module.h"
#include "screens/pause/pause_state.h"

REGISTER_COMPONENT(FishCollectionEntry)
REGISTER_COMPONENT(CollectionsFragment)

using Common::Managers::Manager;

namespace {
class CollectionsTab : public States::FragmentTab {
 public:
  DESCRIBE(CollectionsTab, FragmentTab)
  bool Offered(const States::PauseState&) const override {
    // Contains must come first, since the later conditions use the manager that it looks for.
    return Manager::Contains<FishingManager>() && Manager::Get<FishingManager>().HasCollection() &&
           Gameplay::ModelManager::Of<Common::Managers::FishingModule>().IsFishingEnabled();
  }
};
REGISTER_COMPONENT(CollectionsTab)
}  // namespace

void FishCollectionEntry::SetUp(const Fish& fish, bool caught) {
  fishSprite->sprite = fish.Icon();
  fishSprite->color = caught ? engine::Color(1) : lockedColor;
  raritySymbol->color = FishesRarity::Color(fish.rarity);
  fishName->text = caught ? fish.Title() : "???";
}

void CollectionsFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  for (const Fish& fish : Manager::Get<FishingManager>().fishes().fish) {
    engine::Object& tile = engine::Instantiate(fishEntryTemplate->Owner(), scrollListContentView);
    tile.SetName(fish.look);
    tile.SetActive(true);
    // The handler keeps a reference into the fish table, not a copy, because Choose compares
    // addresses.
    tile.Get<engine::Button>()->clicked.Add(*this, [this, &fish] { Choose(fish); });
    entries_.emplace_back(*tile.Get<FishCollectionEntry>());
  }
  rodsButton->clicked.Add(*this, [this] { OpenRecipeOfNextRod(); });
  // Comes after the loop, because UpdateFragment indexes entries_ for every fish of the table.
  UpdateFragment();
}

// Switches the menu to the crafting tab first, and then looks for that tab's fragment among the
// children of fragmentParent. The wooden rod leads to the silver rod's recipe; the silver and the
// golden rod both lead to the golden one's. Does nothing if the fragment wasn't opened from the
// pause menu.
void CollectionsFragment::OpenRecipeOfNextRod() {
  if (!startParameter->pauseState) return;
  States::PauseState& menu = *startParameter->pauseState;
  menu.OnFragmentButton("Crafting");
  const bool isWooden = Manager::Get<FishingManager>().rod() == FishingRodQuality::Normal;
  const auto next = isWooden ? FishingManager::SilverRod : FishingManager::GoldenRod;
  auto* crafting = menu.connector()->fragmentParent->GetInChildren<CraftingFragment>();
  if (crafting) crafting->Open(*Manager::Get<CraftingManager>().GetCraftable(next));
}

void CollectionsFragment::UpdateFragment() {
  const FishingManager& game = Manager::Get<FishingManager>();
  const auto& all = game.fishes().fish;
  for (std::size_t i = 0; i < all.size(); ++i) entries_[i]->SetUp(all[i], game.IsCatched(all[i]));
  // Rarity 0 stands for the whole collection here, as the first call below shows.
  auto show = [&](engine::Text& text, int rarity) {
    const auto count = game.CountFishes(rarity);
    text.text = engine::Join(count.caught, "/", count.all);
  };
  show(*allCountText, 0);
  show(*commonCountText, Fish::Common);
  show(*rareCountText, Fish::Rare);
  show(*epicCountText, Fish::Epic);
  show(*legendaryCountText, Fish::Legendary);
  pointsCountText->text = std::to_string(game.GetCollectionPoints());

  // The table must not be empty. The strict comparison below lets the earlier fish win a tie.
  const Fish* best = &all.front();  // the fish that is selected until the player chooses another
  for (const Fish& fish : all)
    if (game.CatchedPoints(fish) > game.CatchedPoints(*best)) best = &fish;
  // A choice made earlier survives a refresh, even if another fish has more points by now.
  Choose(chosen_ ? *chosen_ : *best);
}

// `fish` must be an element of the manager's table: a copy would match no tile, and chosen_ keeps
// its address.
void CollectionsFragment::Choose(const Fish& fish) {
  chosen_ = &fish;
  const FishingManager& game = Manager::Get<FishingManager>();
  const bool caught = game.IsCatched(fish);
  const auto& all = game.fishes().fish;
  // Read from the template because the tiles themselves get recoloured, so a tile's own colour may
  // be chosenColor.
  const engine::Color plain = fishEntryTemplate->Owner().Get<engine::Image>()->color;
  for (std::size_t i = 0; i < all.size(); ++i)
    entries_[i]->Owner().Get<engine::Image>()->color = &all[i] == &fish ? chosenColor : plain;
  chosenName->text = caught ? fish.Title() : "???";
  chosenRarity->text = FishesRarity::Name(fish.rarity);
  chosenRarity->color = FishesRarity::Color(fish.rarity);
  chosenWeight->text =
      caught ? WeightText(game.CatchedWeight(fish))
             : Common::Managers::TranslationsManager::GetText("fish.unknown", "Not caught yet");
  preview->Owner().SetActive(caught);
  outline->Owner().SetActive(!caught);
  outline->sprite = fish.Icon();
  // The preview is hidden for a fish not caught yet, so no model is loaded for it.
  if (!caught) return;
  engine::Object& figure = engine::CreateObject(fish.look);
  figure.Add<engine::Model>().mesh = fish.Model();
  figure.SetRotation(engine::FromEuler(fish.pose));
  preview->Show(figure);
}
