#pragma once

#include "framework/states/fragment.h"
#include "framework/states/pellmor_ui_state.h"
#include "voxel/types/voxel.h"

namespace States {

struct PauseStateStartParameter : StartParameter {
  bool canSave = false;          // the settings offer to save the world
  bool allowTimeChange = false;  // ... and to change the time of day
  bool allowMoveModeChange = false;
  std::optional<int> categoryToOpen = 0;  // the panel shown first; none: the menu's own choice
  std::uint16_t blockCaused = 0;          // that the player was missing
};

class PauseStateConnector : public UIConnector {
 public:
  std::vector<FragmentComponents> fragments;  // in the order of the tabs
  engine::Ref<engine::Button> returnButton, quitButton;
  engine::Ref<engine::Object> fragmentParent, debugPanel;
  std::string resourcePath;  // that the panels' names follow in `templateResource`
  DESCRIBE(PauseStateConnector, UIConnector, fragments, returnButton, quitButton, fragmentParent,
           debugPanel, resourcePath)
  REQUIRED(returnButton, fragmentParent)

  /// Large and small letters are the same. -1 if no panel has that name.
  int TryFindFragmentByTemplateName(const std::string& name) const;
};

/// The menu over the stopped game: one of several panels, chosen by tabs. A panel is made when it
/// is first opened and stays until the menu closes. A panel that the game doesn't have has no tab.
class PauseState : public PellmorUIState<PauseStateConnector> {
 public:
  bool enableCollections = false, enableHostpitalUpgrades = false, enableDressup = false;
  bool enableBlueprintsSeparate = false, showModes = true;
  int defaultCategoryToOpen = 0;
  using Category = Dunmarl::Voxel::Category;
  /// What the picker of blocks shows.
  std::vector<Category> allowedBlockCategories{Category::basic, Category::organic, Category::custom,
                                               Category::craftable, Category::furniture};
  DESCRIBE(PauseState, PellmorUIState<PauseStateConnector>, enableCollections,
           enableHostpitalUpgrades, enableDressup, enableBlueprintsSeparate, showModes,
           defaultCategoryToOpen, allowedBlockCategories)

  // Panels that others open by their place
  static constexpr int CraftingFragment = 1, ClothesFragment = 2;
  std::uint16_t blockClicked = 0;  // what the panel of crafting is opened for

  bool hasBackground() const override { return false; }
  AutoAdsConfig autoAdsConfig() const override {
    return {.properAdReason = Common::Managers::StatsManager::AdReason::PELLMOR_PAUSE};
  }

  void StartState(const StartParameterPtr& parameter) override;
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { CloseFragments(); }

  /// Opens the panel; nothing if it is open already.
  void OnFragmentButton(int index);
  void ChangeForCrafting(std::uint16_t blockId);
  /// Shows or hides the tab of a panel.
  void EnableByName(const std::string& name, bool enable);
  /// Without crafting there are no crafted blocks.
  const std::vector<Category>& allowedCategoriesFiltered();
  /// None if the open panel is one that the game doesn't have.
  const FragmentComponents* getCurrentFragment() const;
  void OnReturn();

 private:
  void OfferTabs();
  void EnableTab(int index, bool enable);
  int FirstFragment() const;
  void Show(FragmentComponents& fragment);
  /// Panels keep what the player chose in them.
  void CloseFragments();

  std::shared_ptr<PauseStateStartParameter> startParameter_;
  int currentFragment_ = -1;
};

}  // namespace States
