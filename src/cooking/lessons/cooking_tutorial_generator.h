#pragma once

#include "cooking/customer.h"
#include "cooking/lessons/lesson.h"
#include "guides/generic_tutorial.h"

namespace Cooking {

/// Runs one kitchen lesson at a time: it darkens the screen except for the element of the lesson's
/// current step. It also shows the recipe overlay.
class CookingTutorialGenerator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> panel, arrow;  // the chef's speech panel, and the pointer
  /// The overlay that shows a dish's recipe; it has a RecipeTutorial and a Button.
  std::shared_ptr<engine::Template> recipe;
  DESCRIBE(CookingTutorialGenerator, engine::Component, panel, arrow, recipe)
  REQUIRED(panel, arrow, recipe)

  /// Starts the lesson on making and serving this customer's dish.
  void ShowTutorial(Customer& customer);
  /// Starts the lesson on the table and the trash can.
  void ShowTrashTutorial();
  /// Starts the lesson which shows that tapping an order opens its recipe.
  void ShowRecipeTutorial(Customer& customer, engine::Object& orderPanel);
  /// Opens the recipe overlay of a dish, and pauses the kitchen until the player taps anywhere.
  /// That tap also does what it does without the overlay.
  void ShowRecipe(const GameProduct& product);
  /// Returns the button that closes the recipe overlay, or null if no overlay is open.
  engine::Button* RecipeCloseButton() const;
  /// True while a lesson runs, even when the recipe overlay or another screen covers it.
  bool IsRunning() const { return lesson_ != nullptr; }

  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void Begin(std::unique_ptr<Lesson> lesson);
  void Show(const LessonStep& step);
  void CloseRecipe();

  std::unique_ptr<Lesson> lesson_;
  std::optional<LessonStep> shown_;
  engine::Ref<GenericTutorial> guide_;
  engine::Ref<engine::Object> shownRecipe_;
  // The dish of the recipe overlay. It is remembered until the finger that closed the overlay is
  // lifted, so that a second tap on an order closes its recipe instead of opening it again.
  const GameProduct* shownDish_ = nullptr;
  bool recipeOpenedNow_ = false;  // true until the end of the frame in which the overlay was opened
  Common::Claim kitchenPaused_;
};

}  // namespace Cooking
