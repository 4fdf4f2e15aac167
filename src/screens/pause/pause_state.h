#pragma once

#include "engine/canvas/button.h"
#include "framework/states/fragment.h"
#include "framework/states/pellmor_ui_state.h"
#include "voxel/types/voxel.h"

namespace States {

struct PauseStateStartParameter : StartParameter {
  bool canSave = false;          // the settings panel shows its save button
  bool allowTimeChange = false;  // the settings panel shows its time-of-day slider
  bool allowMoveModeChange = false;
  /// The name of the panel to show first, such as "Crafting". Empty means the menu's default.
  std::string categoryToOpen;
  std::uint16_t blockCaused = 0;  // the block whose recipe the crafting panel shows
};

class PauseStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> returnButton;
  engine::Ref<engine::Object> fragmentParent, debugPanel;
  DESCRIBE(PauseStateConnector, UIConnector, returnButton, fragmentParent, debugPanel)
  REQUIRED(returnButton, fragmentParent)

  /// All tabs in display order, including hidden ones.
  std::vector<FragmentTab*> tabs() const;
  /// Finds a tab by its panel's name, ignoring case. Returns null if there is none.
  FragmentTab* FindTab(std::string_view name) const;
};

/// The pause menu: one of several panels, chosen by tabs. A panel is created when it is first
/// opened and lives until the menu closes.
class PauseState : public PellmorUIState<PauseStateConnector> {
 public:
  bool showModes = true;
  std::string defaultCategoryToOpen;  // a panel's name; empty means the first panel
  using Category = Dunmarl::Voxel::Category;
  /// The categories that the block picker shows.
  std::vector<Category> allowedBlockCategories{Category::basic, Category::organic, Category::custom,
                                               Category::craftable, Category::furniture};
  DESCRIBE(PauseState, PellmorUIState<PauseStateConnector>, showModes, defaultCategoryToOpen,
           allowedBlockCategories)

  std::uint16_t blockClicked = 0;  // the block whose recipe the crafting panel shows

  bool hasBackground() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_PAUSE};
  }

  void StartState(const StartParameterPtr& parameter) override;
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { CloseFragments(); }

  /// Opens the panel of that name. Does nothing if it is already open or its tab is hidden.
  void OnFragmentButton(std::string_view name);
  void ChangeForCrafting(std::uint16_t blockId);
  /// Shows or hides the tab of a panel.
  void EnableByName(std::string_view name, bool enable);
  /// Removes the crafted blocks from allowedBlockCategories if crafting is disabled, and returns
  /// that list.
  const std::vector<Category>& allowedCategoriesFiltered();
  /// The tab of the open panel; null while the menu is closed.
  FragmentTab* getCurrentFragment() const { return currentFragment_; }
  void OnReturn();

 private:
  void Show(FragmentTab& tab);
  /// Calls Fragment::Destroy on every panel that was opened, so that it can clean up and store what
  /// the player chose.
  void CloseFragments();

  std::shared_ptr<PauseStateStartParameter> startParameter_;
  engine::Ref<FragmentTab> currentFragment_;
};

}  // namespace States
