/*
 * Runs the pause menu by switching between panels that belong to tabs. StartState decides which
 * tabs are offered, wires their buttons and picks the first panel. Each switch goes through
 * OnFragmentButton, which hides the old panel, recolours the tabs and lets Show create or refresh
 * the new one. Panels share the block in blockClicked and the start parameter, and are told to
 * clean up when the menu finishes or the game quits.
 */
#include "screens/pause/pause_state.h"

#include "common/core/conversions.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/crafting_settings.h"
#include "framework/devtools/developer_mode.h"
#include "screens/widgets/color_controller.h"

namespace States {

REGISTER_COMPONENT(PauseStateConnector)
REGISTER_COMPONENT(PauseState)

using Common::Managers::CraftingSettings;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

std::vector<FragmentTab*> PauseStateConnector::tabs() const {
  return Owner().GetAllInChildren<FragmentTab>(engine::Search::All);
}

FragmentTab* PauseStateConnector::FindTab(std::string_view name) const {
  for (FragmentTab* tab : tabs())
    if (EqualIgnoringCase(tab->Owner().Name(), name)) return tab;
  return nullptr;
}

void PauseState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  startParameter_ = std::dynamic_pointer_cast<PauseStateStartParameter>(parameter);
  if (startParameter_) blockClicked = startParameter_->blockCaused;

  PauseStateConnector& view = *connector();
  for (FragmentTab* tab : view.tabs()) {
    // This must come before a panel is chosen below, because OnFragmentButton refuses hidden tabs.
    tab->Owner().SetActive(tab->Offered(*this));
    tab->Owner().Get<engine::Button>()->clicked.Add(
        *this, [this, tab] { OnFragmentButton(tab->Owner().Name()); });
  }
  view.returnButton->clicked.Add(*this, [this] { OnReturn(); });
  // OnFragmentButton leaves currentFragment_ null if the name is unknown or its tab is hidden, so
  // each step is a fallback for the one before. If "Crafting" is requested but hidden, the default
  // is tried, then the tabs in order until one opens.
  if (startParameter_) OnFragmentButton(startParameter_->categoryToOpen);
  if (!currentFragment_) OnFragmentButton(defaultCategoryToOpen);
  for (FragmentTab* tab : view.tabs())
    if (!currentFragment_) OnFragmentButton(tab->Owner().Name());
  TryToShowAd();
  if (view.debugPanel)
    view.debugPanel->SetActive(Common::Managers::DeveloperModeBehaviour::get()->isDeveloper());
}

void PauseState::EnableByName(std::string_view name, bool enable) {
  if (FragmentTab* tab = connector()->FindTab(name)) tab->Owner().SetActive(enable);
}

void PauseState::OnFragmentButton(std::string_view name) {
  FragmentTab* selected = connector()->FindTab(name);
  if (!selected || selected == currentFragment_ || !selected->Owner().ActiveSelf()) return;
  for (engine::Object* child : connector()->fragmentParent->Children()) child->SetActive(false);
  ResetCommonUI();  // the previous panel may have changed the menu's common parts
  currentFragment_ = selected;
  using Color = ColorManager::ColorCategory;
  // Tabs without a ColorController keep their look.
  for (FragmentTab* tab : connector()->tabs())
    if (auto* color = tab->Owner().Get<ColorController>())
      color->SetCategory(tab == selected ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
  Show(*selected);
}

void PauseState::Show(FragmentTab& tab) {
  // A panel gets Init only when it is created. Reopening it calls UpdateFragment instead, so
  // anything that can change in the meantime has to be refreshed there.
  if (tab.instance) {
    tab.instance->SetActive(true);
    tab.instance->Get<Fragment>()->UpdateFragment();
    return;
  }
  tab.instance = engine::Instantiate(tab.panel, connector()->fragmentParent);
  if (!tab.instance) return;
  auto parameter = std::make_shared<FragmentStartParameter>();
  parameter->pauseState = *this;
  parameter->pauseStartParameter = startParameter_;
  tab.instance->Get<Fragment>()->Init(parameter);
}

void PauseState::ChangeForCrafting(std::uint16_t blockId) {
  // Set before the panel opens, so that the panel can read the new block while it is being
  // initialised or refreshed.
  blockClicked = blockId;
  OnFragmentButton("Crafting");
}

const std::vector<PauseState::Category>& PauseState::allowedCategoriesFiltered() {
  if (!Gameplay::ModelManager::Of<CraftingSettings>().IsCraftingEnabled())
    std::erase(allowedBlockCategories, Category::craftable);
  return allowedBlockCategories;
}

void PauseState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  // Only the visible panel needs this; Show refreshes a hidden one when it is next opened.
  for (FragmentTab* tab : connector()->tabs())
    if (tab->instance && tab->instance->Active()) tab->instance->Get<Fragment>()->UpdateFragment();
}

void PauseState::FinishState() {
  // The panels are reached through the connector, so they are closed before the base class
  // finishes the screen.
  CloseFragments();
  PellmorScreen::FinishState();
}

void PauseState::CloseFragments() {
  if (!connector()) return;
  for (FragmentTab* tab : connector()->tabs())
    if (tab->instance)
      engine::Guarded([&] { tab->instance->Get<Fragment>()->Destroy(); },
                      "A panel of the pause menu failed to close");
}

void PauseState::OnReturn() { Manager::Get<StateMachineManager>().PopState(); }

}  // namespace States
