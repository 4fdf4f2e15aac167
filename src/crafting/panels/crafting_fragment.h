#pragma once

#include "engine/core/template.h"
#include "framework/states/fragment.h"
#include "ports/craftable.h"

/// The menu's crafting tab. Below a strip of the player's resources it shows one of four panels:
/// the list of recipes, or the panel that fits one recipe's status.
class CraftingFragment : public States::Fragment {
 public:
  enum class State { Recipes, Crafting, Requirements, FullyUpgraded };
  struct CrafttStartParameter : States::FragmentStartParameter {
    engine::Ref<CraftingFragment> parentFragment;
    Craftable* craftable = nullptr;  // the recipe shown; null for the list of recipes
  };

  engine::Ref<engine::Object> resourcesContainer, fragmentContainer;
  // The panels' templates. Each has a CraftingPanel and is instantiated on first use.
  std::shared_ptr<engine::Template> resourcesTemplate;
  std::shared_ptr<engine::Template> recipesTemplate, craftTemplate, requirementsTemplate,
      fullyUpgradedTemplate;
  DESCRIBE(CraftingFragment, Fragment, resourcesContainer, fragmentContainer, resourcesTemplate,
           recipesTemplate, craftTemplate, requirementsTemplate, fullyUpgradedTemplate)
  OPERATIONS(CraftingFragment, Close)
  REQUIRED(resourcesContainer, fragmentContainer, resourcesTemplate, recipesTemplate, craftTemplate,
           requirementsTemplate, fullyUpgradedTemplate)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  /// Opens the recipe of a block that was clicked in another tab, or else refreshes the current
  /// panel.
  void UpdateFragment() override;

  /// Shows the panel that fits the recipe's status.
  void Open(Craftable& recipe);
  void ShowRecipes() { SetState(State::Recipes, nullptr); }
  State state() const { return state_; }

  /// Crafts one item of the recipe and returns true. If it can't, it shows a toast or offers
  /// resources, and returns false.
  bool onCraft(Craftable& recipe);
  /// Puts the recipe's block into the player's hand and closes the menu.
  void OnBlockSelected(const Craftable& recipe);
  /// Whether the reward buttons for getting resources and unlocking a recipe are shown.
  bool enableResourcesForAd() const;
  /// Requests a rewarded video that gives the player crafting resources, in the amounts from the
  /// game's settings.
  void GetResources();
  /// Closes the menu without changing the held block.
  void Close();

 private:
  static State PanelFor(const Craftable& recipe);
  void SetState(State state, Craftable* craftable);
  void Show(engine::Ref<States::Fragment>& panel, const engine::Template& source,
            engine::Object& parent);
  /// Opens a popup that shows the missing ingredients and offers resources as a reward.
  void OnGetResourcesForAds(const Craftable& recipe);

  State state_ = State::Recipes;
  Craftable* craftable_ = nullptr;  // the recipe shown, or null
  engine::Ref<States::Fragment> resourcesInstance_;
  engine::Ref<States::Fragment> fragmentInstances_[4];  // indexed by State
};

/// The base class of the crafting tab's panels. The tab calls Init each time it shows the panel.
class CraftingPanel : public States::Fragment {
 public:
  DESCRIBE(CraftingPanel, Fragment)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;

 protected:
  CraftingFragment& tab() const { return *startParam_->parentFragment; }
  Craftable& craftable() const { return *startParam_->craftable; }

 private:
  std::shared_ptr<CraftingFragment::CrafttStartParameter> startParam_;
};
