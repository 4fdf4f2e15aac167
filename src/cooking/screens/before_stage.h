#pragma once

#include "cooking/device.h"
#include "cooking/screens/top_bar.h"
#include "engine/canvas/image.h"
#include "framework/states/pellmor_ui_state.h"

namespace GameUI {

/// Shows an ingredient box before a wave: its stock, its price, or the level that it needs.
class FoodPreviewItem : public engine::Component {
 public:
  engine::Ref<TranslateText> prestigeRequired;
  engine::Ref<engine::Text> stock, price;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Object> lockedGO;
  DESCRIBE(FoodPreviewItem, engine::Component, prestigeRequired, stock, price, image, lockedGO)
  REQUIRED(prestigeRequired, stock, price, image, lockedGO)

  void Init(Cooking::BaseIngredientDevice& device);
};

}  // namespace GameUI

namespace States {

class CookingBeforeStageStateConnector : public UIConnector {
 public:
  /// The row of ingredient boxes, and the template of its items.
  engine::Ref<engine::Object> foodPreviews, foodPreview;
  engine::Ref<TranslateText> dayNumber;
  engine::Ref<engine::Text> todaysGoal, restockFoodPrice;
  engine::Ref<engine::Object> fullyRestockedGO, notFullyRestockedGO, freeGO;
  engine::Ref<engine::Button> restockButton, startButton, upgradesButton, leaveButton,
      devAddGoldAndPrestige;
  DESCRIBE(CookingBeforeStageStateConnector, UIConnector, foodPreviews, foodPreview, dayNumber,
           todaysGoal, restockFoodPrice, fullyRestockedGO, notFullyRestockedGO, freeGO,
           restockButton, startButton, upgradesButton, leaveButton, devAddGoldAndPrestige)
  REQUIRED(foodPreviews, foodPreview, dayNumber, todaysGoal, restockFoodPrice, fullyRestockedGO,
           notFullyRestockedGO, freeGO, restockButton, startButton, upgradesButton, leaveButton,
           devAddGoldAndPrestige)
};

/// The screen before a wave. It shows the goal and the stock, and offers restocking and upgrades.
class CookingBeforeStageState : public PellmorUIState<CookingBeforeStageStateConnector> {
 public:
  DESCRIBE(CookingBeforeStageState, PellmorUIState<CookingBeforeStageStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.goesOn = true, .drawn = true}; }
  engine::Button* WayOut() const override { return connector()->leaveButton; }

  void StartState(const StartParameterPtr& parameter) override;
  void UnfreezeState() override;

 private:
  void InitConnector();
  void UpdateRestockButton();
  void SpawnFoodPreviews();
  void ShowExclamationMarks();
  void OnRestock();
  void StartDay();
};

}  // namespace States
