/*
 * Runs the crafting tab as a small state machine. Open and ShowRecipes choose a State, SetState
 * activates its panel, and Show hands that panel a new CrafttStartParameter, which
 * CraftingPanel::Init keeps for tab() and craftable(). The panels call back into the tab to craft,
 * to get resources or to close the menu. The recipe shown stays in craftable_, so UpdateFragment
 * can pick the fitting panel again after its status has changed. Init has to run before a panel is
 * shown, because the pause state comes from startParameter.
 */
#include "crafting/panels/crafting_fragment.h"

#include "crafting/crafting_manager.h"
#include "economy/free_reward.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/input/input.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/fishing.h"
#include "ports/quests.h"
#include "screens/pause/pause_state.h"
#include "screens/play/hud_element.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(CraftingFragment)

using Common::Managers::CraftingSettings;
using Common::Managers::Manager, Common::Managers::StatsManager;
using Gameplay::Audio::GameSound, Gameplay::Audio::MixersManager;

namespace {
constexpr auto GetText = Common::Managers::TranslationsManager::GetText;
constexpr auto Resources = "Resources";  // the id of the free resources in the list of rewards

const CraftingSettings& Settings() { return Gameplay::ModelManager::Of<CraftingSettings>(); }

class CraftingTab : public States::FragmentTab {
 public:
  DESCRIBE(CraftingTab, FragmentTab)
  bool Offered(const States::PauseState&) const override { return Settings().IsCraftingEnabled(); }
};
REGISTER_COMPONENT(CraftingTab)

/// The HUD button that opens the crafting menu.
class CraftingButton : public States::ActionButton {
 public:
  DESCRIBE(CraftingButton, ActionButton)
  bool Wanted() const override { return Settings().IsCraftingEnabled(); }
  void OnClick() override { States::OpenMenu("Crafting"); }
};
REGISTER_COMPONENT(CraftingButton)

void GiveResources() {
  // The list supplies just the ids. The second member of each entry is ignored, as the amount
  // comes from the settings.
  for (const auto& [id, none] : Manager::Get<CraftingManager>().GetResourcesList(true)) {
    const int amount = Settings().GetResourceAmountPerAd(id);
    // An amount of zero or less leaves the resource out: neither the inventory nor the quests hear
    // of it.
    if (amount <= 0) continue;
    PlayerData::get().playerItems.AddResource(id, amount);
    Quests::get().OnResourcePickedUp(id, amount);
  }
  MixersManager::Play(GameSound::RESOURCE_PICKUP);
}
}  // namespace

void CraftingFragment::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  Fragment::Init(std::move(parameter));
  UpdateFragment();
}

void CraftingFragment::UpdateFragment() {
  auto& crafting = Manager::Get<CraftingManager>();
  // Reading the clicked block also resets it to 0, so that a later refresh doesn't jump back to
  // it. If 12 was clicked, the first call looks up the recipe of block 12; the next call reads 0
  // and keeps craftable_. A lookup that finds nothing leaves null and leads to the list.
  if (const int block = std::exchange(startParameter->pauseState->blockClicked, 0))
    craftable_ = crafting.GetCraftableFromBlock(block);
  if (craftable_)
    Open(*craftable_);
  else
    ShowRecipes();
}

// The check for a full upgrade comes first and wins over every status. A recipe that lacks
// ingredients still gets the crafting panel; only a status other than the two named ones, such as
// Locked, leads to the requirements.
CraftingFragment::State CraftingFragment::PanelFor(const Craftable& recipe) {
  if (recipe.IsFullyUpgraded()) return State::FullyUpgraded;
  switch (recipe.status()) {
    case CraftableStatus::NoResources:
    case CraftableStatus::Craftable:
      return State::Crafting;
    default:
      return State::Requirements;
  }
}

void CraftingFragment::Open(Craftable& recipe) { SetState(PanelFor(recipe), &recipe); }

void CraftingFragment::SetState(State state, Craftable* craftable) {
  // A double click on a recipe would also press a button of its panel.
  if (state != state_) engine::Input::ViewChanged();
  // Must be set before the calls of Show, which copy craftable_ into the panels' parameters.
  state_ = state;
  craftable_ = craftable;
  // Compares addresses, not contents, to find the slot of the new state. Slots whose panel hasn't
  // been needed yet are empty and are skipped.
  for (const auto& panel : fragmentInstances_)
    if (panel) panel->Owner().SetActive(&panel == &fragmentInstances_[int(state)]);
  // The order has to match the State enum, just like fragmentInstances_: State::Requirements is 2
  // and so picks requirementsTemplate.
  const engine::Template* const templates[] = {recipesTemplate.get(), craftTemplate.get(),
                                               requirementsTemplate.get(),
                                               fullyUpgradedTemplate.get()};
  // The strip is initialised again on every change or refresh too, which brings its counts up to
  // date.
  Show(resourcesInstance_, *resourcesTemplate, *resourcesContainer);
  Show(fragmentInstances_[int(state)], *templates[int(state)], *fragmentContainer);
}

void CraftingFragment::Show(engine::Ref<Fragment>& panel, const engine::Template& source,
                            engine::Object& parent) {
  // `panel` refers to the tab's own slot, so the new instance is kept there and later calls only
  // initialise it again.
  if (!panel) panel = engine::Instantiate(source, &parent).Get<Fragment>();
  auto parameter = std::make_shared<CrafttStartParameter>();
  parameter->pauseState = startParameter->pauseState;
  parameter->parentFragment = *this;
  // The panel gets a copy of the pointer. A later change of craftable_ doesn't reach it until its
  // next Init.
  parameter->craftable = craftable_;
  panel->Init(std::move(parameter));
}

bool CraftingFragment::onCraft(Craftable& recipe) {
  const bool crafted = PlayerData::get().playerItems.Craft(recipe.id);
  // Failed attempts are reported as well, with `crafted` telling them apart.
  Manager::Get<StatsManager>().PellmorCraftAttempted(crafted, recipe.GetStatsCategory(),
                                                     recipe.GetStatsName());
  if (crafted) {
    if (auto* item = recipe.CustomItem()) item->OnCraftAction();
    Fishing::get().OnItemCrafted(recipe.id);
    MixersManager::Play("craft");
    // Only the strip is refreshed here. The recipe's own panel isn't initialised again, so its
    // caller has to bring it up to date.
    resourcesInstance_->UpdateFragment();
    // A double click would also complain that nothing is left for another one.
    if (recipe.status() == CraftableStatus::NoResources) engine::Input::ViewChanged();
  } else if (Settings().IsResourcesPerAdEnabled() && FreeReward::UpdateFilled(Resources) == 1) {
    // Any result of UpdateFilled other than 1 ends in the toast below instead of this popup.
    OnGetResourcesForAds(recipe);
  } else {
    Manager::Get<ToastManager>().ShowToast(GetText("crafting.noresources", "Not enough resources"));
  }
  return crafted;
}

bool CraftingFragment::enableResourcesForAd() const { return Settings().IsResourcesPerAdEnabled(); }

void CraftingFragment::OnGetResourcesForAds(const Craftable& recipe) {
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  auto& items = PlayerData::get().playerItems;
  auto& crafting = Manager::Get<CraftingManager>();
  // Adds one picture for each ingredient that falls short, whatever the gap: with 3 of 5 owned it
  // is added, with 5 of 5 it isn't.
  for (const auto& [id, count] : recipe.requiredResourcesToCraft)
    if (items.GetResourcesCount(id) < count)
      offer->voxelSpritesToUnlock.push_back(crafting.GetResourceImage(id));
  for (const auto& [id, count] : recipe.requiredCraftableToCraft)
    if (items.GetCraftableCount(id) < count)
      offer->voxelSpritesToUnlock.push_back(crafting.GetCraftableGraphic(id));
  offer->translationKey = "menu.not.enough.resources";
  offer->description = "You don't have enough resources";
  offer->reason = StatsManager::AdReason::PELLMOR_GET_RESOURCES;
  offer->configWatchButton = [](TranslateText& label) {
    label.translationKey = "menu.get.resources";
    label.defaultText = "Get resources";
  };
  // The popup may finish after the tab is gone, hence the Ref and its test. Resources are given
  // only if the reward was granted, but the tab is refreshed in both cases.
  offer->onSuccess = [tab = engine::Ref<CraftingFragment>(*this)](bool granted) {
    if (granted) FreeReward::Give(Resources, GiveResources);
    if (tab) tab->UpdateFragment();
  };
  Manager::Get<Common::Managers::StateMachineManager>().PushState<States::WatchXAdsPopUpState>(
      offer);
}

void CraftingFragment::GetResources() {
  // The resources are given even if the tab no longer exists, since GiveResources needs nothing
  // from it.
  FreeReward::Take(Resources, [tab = engine::Ref<CraftingFragment>(*this)] {
    GiveResources();
    if (tab) tab->UpdateFragment();  // the menu may have been closed meanwhile
  });
}

void CraftingFragment::OnBlockSelected(const Craftable& recipe) {
  if (recipe.blockId < 0) return;  // there is no block to put into the hand
  // The check above keeps negative ids away from this cast, which would turn -1 into 65535.
  Dunmarl::ExampleInventory::HeldBlock = std::uint16_t(recipe.blockId);
  Close();
  // The block is in the hand even when the player sits in a vehicle; the toast only explains why
  // it can't be put down yet.
  if (const Player* player = Player::get(); player && player->IsInVehicle())
    Manager::Get<ToastManager>().ShowToast(GetText("crafting.get.out", "Get out to put it down."),
                                           3);
}

void CraftingFragment::Close() { startParameter->pauseState->OnReturn(); }

// Derived panels have to call this before they use tab() or craftable(), which dereference
// startParam_ without a check. In the list of recipes the parameter's craftable is null, so
// craftable() must not be used there.
void CraftingPanel::Init(std::shared_ptr<States::FragmentStartParameter> parameter) {
  // Has to happen before `parameter` is moved to the base class, which leaves it empty.
  startParam_ = std::dynamic_pointer_cast<CraftingFragment::CrafttStartParameter>(parameter);
  if (!startParam_) throw std::runtime_error("The panel belongs into the crafting tab");
  Fragment::Init(std::move(parameter));
}
