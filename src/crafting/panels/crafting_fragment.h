#pragma once

#include "engine/core/template.h"
#include "framework/states/fragment.h"
#include "ports/craftable.h"

/// The panel of the menu where the player makes things. Below a strip with his resources it shows
/// one of four panels: all recipes, or the one for the state of a single recipe.
class CraftingFragment : public States::Fragment {
 public:
  enum class State { Recipes, Crafting, Requirements, FullyUpgraded };
  struct CrafttStartParameter : States::FragmentStartParameter {
    engine::Ref<CraftingFragment> parentFragment;
    Craftable* craftable = nullptr;  // that the panel is about; none for the list of recipes
  };

  engine::Ref<engine::Object> resourcesContainer, fragmentContainer;
  // The panels. Each holds a CraftingPanel, and is made when it is first needed.
  std::shared_ptr<engine::Template> resourcesTemplate;
  std::shared_ptr<engine::Template> recipesTemplate, craftTemplate, requirementsTemplate,
      fullyUpgradedTemplate;
  DESCRIBE(CraftingFragment, Fragment, resourcesContainer, fragmentContainer, resourcesTemplate,
           recipesTemplate, craftTemplate, requirementsTemplate, fullyUpgradedTemplate)
  OPERATIONS(CraftingFragment, Close)
  REQUIRED(resourcesContainer, fragmentContainer, resourcesTemplate, recipesTemplate, craftTemplate,
           requirementsTemplate, fullyUpgradedTemplate)

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override;
  /// Shows the block that the player clicked elsewhere, else what was shown before as it is now.
  void UpdateFragment() override;

  /// The panel that fits the state of the recipe.
  void Open(Craftable& recipe);
  void ShowRecipes() { SetState(State::Recipes, nullptr); }
  State state() const { return state_; }

  /// Makes one. If something is missing it says so, or offers it, and returns false.
  bool onCraft(Craftable& recipe);
  /// Takes it in the hand and goes back to the world.
  void OnBlockSelected(const Craftable& recipe);
  /// The buttons that give resources, or open a recipe, are there.
  virtual bool enableResourcesForAd() const;
  /// Gives some of everything that can be gathered.
  void GetResources();
  /// Back to the world, with the same thing in the hand as before.
  void Close();

 private:
  static State PanelFor(const Craftable& recipe);
  void SetState(State state, Craftable* craftable);
  void Show(engine::Ref<States::Fragment>& panel, const engine::Template& source,
            engine::Object& parent);
  /// Shows what is missing, and offers some.
  void OnGetResourcesForAds(const Craftable& recipe);

  State state_ = State::Recipes;
  Craftable* craftable_ = nullptr;  // that is shown
  engine::Ref<States::Fragment> resourcesInstance_;
  engine::Ref<States::Fragment> fragmentInstances_[4];  // by State
};

/// Base of the panels inside of it. The tab calls Init each time that it shows the panel.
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
