#include "screens/pause/pause_state.h"

#include "common/core/conversions.h"
#include "crafting/crafting_settings.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/devtools/developer_mode.h"
#include "player/looks/clothes_settings_module.h"
#include "screens/widgets/color_controller.h"

namespace States {

REGISTER_COMPONENT(PauseStateConnector)
REGISTER_COMPONENT(PauseState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
bool Exists(const FragmentComponents& fragment) {
  return fragment.uiTemplate ||
         !engine::Resources::FileOf(fragment.templateResource, engine::Template::Extensions)
              .empty();
}
}  // namespace

int PauseStateConnector::TryFindFragmentByTemplateName(const std::string& name) const {
  for (std::size_t i = 0; i < fragments.size(); ++i) {
    const auto& [button, uiTemplate, templateResource, instance] = fragments[i];
    const std::string& known = !resourcePath.empty() ? templateResource
                               : uiTemplate          ? uiTemplate->Prototype().Name()
                                                     : "";
    if (EqualIgnoringCase(known, resourcePath + name)) return static_cast<int>(i);
  }
  return -1;
}

void PauseState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  startParameter_ = std::dynamic_pointer_cast<PauseStateStartParameter>(parameter);
  currentFragment_ = -1;
  if (startParameter_) blockClicked = startParameter_->blockCaused;

  PauseStateConnector& view = *connector();
  OfferTabs();
  for (std::size_t i = 0; i < view.fragments.size(); ++i)
    if (auto& tab = view.fragments[i].button)
      tab->clicked.Add(*this, [this, i] { OnFragmentButton(static_cast<int>(i)); });
  view.returnButton->clicked.Add(*this, [this] { OnReturn(); });
  if (view.quitButton) view.quitButton->clicked.Add(*this, [] { engine::Loop::Quit(); });
  OnFragmentButton(FirstFragment());
  TryToShowAd();
  if (view.debugPanel)
    view.debugPanel->SetActive(Common::Managers::DeveloperModeBehaviour::get()->isDeveloper());
}

void PauseState::OfferTabs() {
  const auto& model = Manager::Get<Gameplay::ModelManager>();
  if (enableDressup) showModes = false;
  for (std::size_t i = 0; i < connector()->fragments.size(); ++i) EnableTab(i, true);
  EnableTab(CraftingFragment, model.craftingSettings->IsCraftingEnabled());
  EnableTab(ClothesFragment, model.clothesSetting->GetClothesEnabled());
  EnableByName("Collections", enableCollections);
  EnableByName("HospitalUpgrades", enableHostpitalUpgrades);
  EnableByName("WorldsFragment", model.worldsSettings->IsThisGameZanthe());
  EnableByName("Modes", showModes);
  EnableByName("Customization", !enableDressup);
  EnableByName("Blueprints", enableBlueprintsSeparate);
}

void PauseState::EnableTab(int index, bool enable) {
  auto& fragments = connector()->fragments;
  if (index < 0 || index >= static_cast<int>(fragments.size())) return;
  auto& fragment = fragments[index];
  if (fragment.button) fragment.button->Owner().SetActive(enable && Exists(fragment));
}

void PauseState::EnableByName(const std::string& name, bool enable) {
  EnableTab(connector()->TryFindFragmentByTemplateName(name), enable);
}

int PauseState::FirstFragment() const {
  int wanted = startParameter_ ? startParameter_->categoryToOpen.value_or(defaultCategoryToOpen)
                               : defaultCategoryToOpen;
  const auto& fragments = connector()->fragments;
  if (wanted >= 0 && wanted < static_cast<int>(fragments.size()) && Exists(fragments[wanted]))
    return wanted;
  for (std::size_t i = 0; i < fragments.size(); ++i)
    if (fragments[i].button && fragments[i].button->Owner().ActiveSelf())
      return static_cast<int>(i);
  return wanted;
}

void PauseState::OnFragmentButton(int index) {
  if (index == currentFragment_) return;
  PauseStateConnector& view = *connector();
  for (engine::Object* child : view.fragmentParent->Children()) child->SetActive(false);
  ResetCommonUI();  // the panel before may have changed it
  currentFragment_ = index;
  using Color = ColorManager::ColorCategory;
  for (std::size_t i = 0; i < view.fragments.size(); ++i) {
    auto& fragment = view.fragments[i];
    bool open = static_cast<int>(i) == index;
    if (auto* color = fragment.button ? fragment.button->Owner().Get<ColorController>() : nullptr)
      color->SetCategory(open ? Color::HIGHLIGHT_COLOR : Color::SECONDARY_COLOR);
    if (open) Show(fragment);
  }
}

void PauseState::Show(FragmentComponents& fragment) {
  if (fragment.instance) {
    fragment.instance->SetActive(true);
    fragment.instance->Get<Fragment>()->UpdateFragment();
    return;
  }
  if (!fragment.uiTemplate)
    fragment.uiTemplate = engine::Load<engine::Template>(fragment.templateResource);
  if (!fragment.uiTemplate) return;
  fragment.instance = engine::Instantiate(*fragment.uiTemplate, connector()->fragmentParent);
  auto parameter = std::make_shared<FragmentStartParameter>();
  parameter->pauseState = *this;
  parameter->pauseStartParameter = startParameter_;
  fragment.instance->Get<Fragment>()->Init(parameter);
}

void PauseState::ChangeForCrafting(std::uint16_t blockId) {
  blockClicked = blockId;
  OnFragmentButton(CraftingFragment);
}

const std::vector<PauseState::Category>& PauseState::allowedCategoriesFiltered() {
  if (!Manager::Get<Gameplay::ModelManager>().craftingSettings->IsCraftingEnabled())
    std::erase(allowedBlockCategories, Category::craftable);
  return allowedBlockCategories;
}

const FragmentComponents* PauseState::getCurrentFragment() const {
  const auto& fragments = connector()->fragments;
  bool known = currentFragment_ >= 0 && currentFragment_ < static_cast<int>(fragments.size());
  return known ? &fragments[currentFragment_] : nullptr;
}

void PauseState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  for (auto& fragment : connector()->fragments)
    if (fragment.instance && fragment.instance->Active())
      fragment.instance->Get<Fragment>()->UpdateFragment();
}

void PauseState::FinishState() {
  CloseFragments();
  PellmorScreen::FinishState();
}

void PauseState::CloseFragments() {
  if (!connector()) return;
  for (auto& fragment : connector()->fragments)
    if (fragment.instance)
      engine::Guarded([&] { fragment.instance->Get<Fragment>()->Destroy(); },
                      "A panel of the pause menu failed to close");
}

void PauseState::OnReturn() { Manager::Get<StateMachineManager>().PopState(); }

}  // namespace States
