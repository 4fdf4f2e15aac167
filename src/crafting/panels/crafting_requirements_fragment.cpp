/*
 * Shows the quests that open a recipe, one QuestItem row each, and where permitted a button that
 * unlocks the recipe as a free reward. Each Init builds the rows anew, so they show the progress
 * at that moment. After the reward the unlock is recorded first and the tab refreshed second, so
 * that the tab picks its panel by the recipe's new status.
 */
#include "crafting/panels/recipe_panel.h"
#include "economy/free_reward.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"

namespace {

/// A row that shows a quest and the player's progress in it.
class QuestItem : public engine::Component {
 public:
  engine::Ref<engine::Image> questImage;
  engine::Ref<engine::Text> mainText, progress;
  DESCRIBE(QuestItem, engine::Component, questImage, mainText, progress)
  REQUIRED(questImage, mainText, progress)

  void Init(const OpeningQuest& quest) {
    questImage->sprite = quest.image;
    questImage->SetEnabled(quest.image != nullptr);
    mainText->text = quest.description;
    progress->text = quest.ProgressText();
  }
};
REGISTER_COMPONENT(QuestItem)

/// The panel of a locked recipe. It lists the quests that unlock it.
class CraftingRequirementsFragment : public RecipePanel {
 public:
  engine::Ref<QuestItem> questTemplate;  // inactive; copied for each quest
  engine::Ref<engine::Object> questParent;
  engine::Ref<engine::Button> unlockButton;
  DESCRIBE(CraftingRequirementsFragment, RecipePanel, questTemplate, questParent, unlockButton)
  REQUIRED(questTemplate, questParent, unlockButton)

  void OnCreated() override {
    // Connects the back button, which this override would otherwise leave without a function.
    RecipePanel::OnCreated();
    unlockButton->clicked.Add(*this, [this] { UnlockRecipePerAd(); });
  }

  void Init(std::shared_ptr<States::FragmentStartParameter> parameter) override {
    // Has to come first, since tab() and craftable() depend on the parameter it stores.
    RecipePanel::Init(std::move(parameter));
    // Blueprints are unlocked with tickets.
    const bool isPlan = craftable().recipeCategory == Craftable::RecipeCategory::BLUEPRINT;
    unlockButton->Owner().SetActive(tab().enableResourcesForAd() && !isPlan &&
                                    craftable().craftableType != Craftable::type::Mob);
    // Without this, each Init would add its rows to those of the last recipe. Everything below
    // questParent goes, so questTemplate must not be placed there.
    for (engine::Object* row : questParent->Children()) engine::Destroy(row);
    for (const OpeningQuest& quest : Quests::get().QuestsThatOpen(craftable())) {
      auto& row = engine::Instantiate(questTemplate->Owner(), questParent);
      row.SetActive(true);
      row.Get<QuestItem>()->Init(quest);
    }
  }

 private:
  void UnlockRecipePerAd() {
    // Captures the recipe's id instead of the panel, so the unlock is recorded even if the menu
    // has been closed by then. Only the refresh needs the tab.
    FreeReward::Take("Recipe", [id = craftable().id, tab = engine::Ref<CraftingFragment>(tab())] {
      PlayerData::get().playerItems.OnCraftableUnlockByAd(id, true);
      if (tab) tab->UpdateFragment();
    });
  }
};
REGISTER_COMPONENT(CraftingRequirementsFragment)

}  // namespace
