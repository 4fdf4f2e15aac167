#pragma once

#include "cooking/contracts.h"
#include "cooking/kitchen_marks.h"
#include "cooking/lessons/cooking_tutorial_generator.h"
#include "engine/canvas/slider.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

class CookingGameplayStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Text> clientsLeft, timeLeft, currentEarnings, goalEarnings;
  engine::Ref<engine::Slider> earned;  // shows the earnings as a fraction of the goal
  engine::Ref<engine::Button> pauseButton;
  engine::Ref<Cooking::KitchenMarks> marks;
  engine::Ref<Cooking::CookingTutorialGenerator> lessons;
  DESCRIBE(CookingGameplayStateConnector, UIConnector, clientsLeft, timeLeft, currentEarnings,
           goalEarnings, earned, pauseButton, marks, lessons)
  REQUIRED(clientsLeft, timeLeft, currentEarnings, goalEarnings, earned, pauseButton, marks,
           lessons)
};

/// The screen during a wave. It shows the time and the earnings, and decides when a lesson starts.
class CookingGameplayState : public PellmorUIState<CookingGameplayStateConnector>,
                             public Cooking::KitchenScreen {
 public:
  DESCRIBE(CookingGameplayState, PellmorUIState<CookingGameplayStateConnector>)

  bool hasBackground() const override { return false; }
  bool hasBackgroundOverlay() const override { return false; }
  World world() const override { return {.goesOn = true, .drawn = true}; }
  engine::Button* WayOut() const override {
    engine::Button* recipe = connector()->lessons->RecipeCloseButton();
    return recipe ? recipe : connector()->pauseButton.Get();
  }

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  /// Opens the pause screen when the game's window loses the focus.
  void OnPause(bool paused) override;

  bool isPlaying() override;
  bool isTutorial() override { return connector() && connector()->lessons->IsRunning(); }
  void ShowCustomerOrder(Cooking::Customer& customer) override;
  void ShowRecipeTutorial(Cooking::GameProduct& product) override;
  void OnHandsFull() override;
  void OnLostTap(Cooking::ITapObject& object) override;
  void OnFillIngredients() override;
  void EndWave() override;

 private:
  void UpdateConnector();
  void Teach();

  std::vector<engine::Ref<Cooking::Customer>> toTeach_;  // customers whose order may start a lesson
  /// The key that the store gets when the running lesson ends, so that an interrupted lesson is
  /// repeated. Null if no lesson runs, or if the lesson stores its end itself.
  const char* keyOfLesson_ = nullptr;
};

class CookingPauseStateConnector : public UIConnector {
 public:
  engine::Ref<engine::Button> resumeButton, leaveButton;
  DESCRIBE(CookingPauseStateConnector, UIConnector, resumeButton, leaveButton)
  REQUIRED(resumeButton, leaveButton)
};

/// The kitchen's pause screen. Leaving from here abandons the wave and its earnings, so it asks
/// first.
class CookingPauseState : public PellmorUIState<CookingPauseStateConnector> {
 public:
  DESCRIBE(CookingPauseState, PellmorUIState<CookingPauseStateConnector>)

  bool hasBackground() const override { return false; }
  engine::Button* WayOut() const override { return connector()->resumeButton; }
  void StartState(const StartParameterPtr& parameter) override;

 private:
  void AskToLeave();
  static void OnLeave();
};

}  // namespace States
