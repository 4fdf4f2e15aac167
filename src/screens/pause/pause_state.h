#pragma once

#include "engine/canvas/button.h"
#include "framework/states/fragment.h"
#include "framework/states/pellmor_ui_state.h"
#include "voxel/types/voxel.h"

namespace States {

struct PauseStateStartParameter : StartParameter {
  bool canSave = false;          // the settings offer to save the world
  bool allowTimeChange = false;  // ... and to change the time of day
  bool allowMoveModeChange = false;
  /// The panel shown first; none: the menu's own choice. Panels have names in place of the numbers
  /// they once had: 0 Blocks, 1 Crafting, 2 Clothes, 5 Collections, 9 HospitalUpgrades.
  std::string categoryToOpen;
  std::uint16_t blockCaused = 0;  // that the player was missing
};

class PauseStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  engine::Ref<engine::Object> fragmentParent, debugPanel;
  DESCRIBE(PauseStateConnector, UIConnector, returnButton, fragmentParent, debugPanel)
  REQUIRED(returnButton, fragmentParent)

  /// In their order, also those that are not offered.
  std::vector<FragmentTab*> tabs() const;
  /// Large and small letters are the same. None if no panel has that name.
  FragmentTab* FindTab(std::string_view name) const;
};

/// The menu over the stopped game: one of several panels, chosen by tabs. A panel is made when it
/// is first opened and stays until the menu closes.
class PauseState : public PellmorUIState<PauseStateConnector> {
 public:
  bool showModes = true;
  std::string defaultCategoryToOpen;  // a panel's name; else the first one
  using Category = Dunmarl::Voxel::Category;
  /// What the picker of blocks shows.
  std::vector<Category> allowedBlockCategories{Category::basic, Category::organic, Category::custom,
                                               Category::craftable, Category::furniture};
  DESCRIBE(PauseState, PellmorUIState<PauseStateConnector>, showModes, defaultCategoryToOpen,
           allowedBlockCategories)

  std::uint16_t blockClicked = 0;  // what the panel of crafting is opened for

  bool hasBackground() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_PAUSE};
  }

  void StartState(const StartParameterPtr& parameter) override;
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { CloseFragments(); }

  /// Opens the panel of that name. Nothing if it is open already, or not offered.
  void OnFragmentButton(std::string_view name);
  void ChangeForCrafting(std::uint16_t blockId);
  /// Shows or hides the tab of a panel.
  void EnableByName(std::string_view name, bool enable);
  /// Without crafting there are no crafted blocks.
  const std::vector<Category>& allowedCategoriesFiltered();
  /// None while the menu is closed.
  FragmentTab* getCurrentFragment() const { return currentFragment_; }
  void OnReturn();

 private:
  void Show(FragmentTab& tab);
  /// Panels keep what the player chose in them.
  void CloseFragments();

  std::shared_ptr<PauseStateStartParameter> startParameter_;
  engine::Ref<FragmentTab> currentFragment_;
};

}  // namespace States
