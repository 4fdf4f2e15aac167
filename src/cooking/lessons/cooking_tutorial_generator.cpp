/*
 * Turns the running lesson into highlighted steps on the screen, and shows the recipe overlay. In
 * each frame OnFrame asks the lesson for its step: an empty one ends the lesson, and one that
 * looks different from the step shown goes to Show, which restarts the guide. While the overlay is
 * open, the kitchen is paused and the guide is ended, but the lesson is still asked and may
 * finish.
 */
#include "cooking/lessons/cooking_tutorial_generator.h"

#include <algorithm>

#include "cooking/lessons/dish_lesson.h"
#include "cooking/lessons/recipe_tutorial.h"
#include "cooking/lessons/trash_lesson.h"
#include "cooking/work_controller.h"
#include "engine/canvas/area.h"
#include "engine/canvas/button.h"
#include "engine/input/input.h"
#include "framework/config/translations_manager.h"
#include "framework/states/state.h"

namespace Cooking {

REGISTER_COMPONENT(CookingTutorialGenerator)

using Common::Managers::Manager;
using Common::Managers::TranslationsManager;

namespace {

/// A lesson with a single step, which points at an order until the player taps it.
class OrderLesson : public Lesson {
 public:
  OrderLesson(Customer& customer, engine::Object& orderPanel)
      : customer_(customer), orderPanel_(orderPanel) {}

  std::optional<LessonStep> GenerateTutorialStep() override {
    if (!customer_ || !orderPanel_ || tapped_) return {};
    return LessonStep{.element = orderPanel_,
                      .text = TranslationsManager::GetText(
                          "cooking.tut.recipe.1", "Tap on customer's order to see the recipe"),
                      .items = {customer_->product().sprite},
                      .tapped = [this] {
                        // The lesson's next call then returns no step, and OnFrame ends it.
                        tapped_ = true;
                        KitchenScreen::get().ShowRecipeTutorial(customer_->product());
                      }};
  }

 private:
  engine::Ref<Customer> customer_;
  engine::Ref<engine::Object> orderPanel_;
  bool tapped_ = false;
};

/// GenericTutorial may put its panel at the upper edge, where it would cover the guests' orders.
void KeepAtLowerEdge(engine::Area& panel) {
  panel.anchor.min.y = panel.anchor.max.y = panel.pivot.y = 0;
}

}  // namespace

void CookingTutorialGenerator::ShowTutorial(Customer& customer) {
  Begin(std::make_unique<DishLesson>(customer));
}

void CookingTutorialGenerator::ShowTrashTutorial() { Begin(std::make_unique<TrashLesson>()); }

void CookingTutorialGenerator::ShowRecipeTutorial(Customer& customer, engine::Object& orderPanel) {
  Begin(std::make_unique<OrderLesson>(customer, orderPanel));
}

void CookingTutorialGenerator::Begin(std::unique_ptr<Lesson> lesson) {
  if (guide_) guide_->EndTutorial();  // the shown step still refers to the old lesson
  lesson_ = std::move(lesson);
  // The first step of the new lesson is thus shown even if it looks like the old lesson's last
  // one.
  shown_.reset();
}

void CookingTutorialGenerator::OnFrame() {
  if (!lesson_) return;
  const auto step = lesson_->GenerateTutorialStep();
  if (!step) {
    Begin(nullptr);
  } else if (shownRecipe_) {  // no step is shown while the player reads a recipe
    if (guide_) guide_->EndTutorial();
  } else if (!shown_ || !shown_->LooksLike(*step)) {
    Show(*step);
  }
}

void CookingTutorialGenerator::Show(const LessonStep& step) {
  shown_ = step;
  if (!guide_) {
    guide_ = Owner().Add<GenericTutorial>();
    guide_->startMethod = GenericTutorial::TutorialStartMethod::CALLBACK;
    // The lesson decides when a step is over, so the guide mustn't advance by itself.
    guide_->autoChangeSteps = false;
    guide_->infoPanelTemplate = panel;
    guide_->arrowTemplate = arrow;
    // Clearing shown_ makes OnFrame show the step again if the lesson still runs, such as after
    // the overlay closes.
    guide_->ended.Add(*this, [this] { shown_.reset(); });
  }
  // The guide gets one step at a time. The panel's callback keeps a copy of it, since OnFrame's
  // own step may be gone when the panel is spawned.
  guide_->tutorialSteps = {{.element = step.element,
                            .tutorialCallbacks = {{.action = step.tapped}},
                            .configInfoPanelAfterSpawn = [step](engine::Object& info) {
                              KeepAtLowerEdge(*info.Get<engine::Area>());
                              auto& view = *info.GetInChildren<RecipeTutorial>();
                              view.SetText(step.text);
                              for (const auto& item : step.items) view.AddItem(item);
                              if (step.result) view.AddResult(step.result);
                              if (step.order) view.SetOrder(step.order);
                            }}};
  guide_->StartTutorial();
}

engine::Button* CookingTutorialGenerator::RecipeCloseButton() const {
  return shownRecipe_ ? shownRecipe_->Get<engine::Button>() : nullptr;
}

void CookingTutorialGenerator::ShowRecipe(const GameProduct& product) {
  if (shownDish_ == &product) return;
  shownDish_ = &product;
  recipeOpenedNow_ = true;
  engine::Input::ViewChanged();  // or a double click on a guest would close the recipe again
  engine::Destroy(shownRecipe_.Get());
  shownRecipe_ = engine::Instantiate(*recipe, &Owner());
  auto& pictures = *shownRecipe_->GetInChildren<RecipeTutorial>();
  const auto& recipes = *WorkController::Current().recipesList;
  const auto steps = recipes.GetRecipesToProduct(product);
  std::shared_ptr<engine::Sprite> last;
  // The list starts with the recipe that makes the dish itself, so it is walked backwards to show
  // the work in cooking order.
  for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
    const auto sprite = recipes.deviceScript(**step)->GetSprite();
    // Neighbouring steps with the same device picture are shown once: A, A, B, A becomes A, B, A.
    if (sprite != last) pictures.AddItem(sprite);
    last = sprite;
  }
  pictures.AddResult(product.sprite);
  pictures.SetText(product.TranslatedName());
  kitchenPaused_ = Common::Claim(Manager::Get<Common::Managers::StateMachineManager>().paused);
  RecipeCloseButton()->clicked.Add(*this, [this] { CloseRecipe(); });
}

void CookingTutorialGenerator::CloseRecipe() {
  engine::Destroy(shownRecipe_.Get());
  kitchenPaused_.Release();
}

void CookingTutorialGenerator::OnLateFrame() {
  using engine::Touch;
  const auto& touches = engine::Input::Touches();
  const bool pressed = std::ranges::any_of(
      touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Began; });
  // The exchange comes first so that the flag is cleared in each frame. The touch that opened the
  // overlay thus doesn't close it, but the next one does; behind `pressed`, the flag could stay
  // set and swallow that next touch.
  if (!std::exchange(recipeOpenedNow_, false) && pressed && shownRecipe_) CloseRecipe();
  // Without any touches all_of is true, so the dish is also forgotten then.
  if (!shownRecipe_ && std::ranges::all_of(touches, &Touch::Over)) shownDish_ = nullptr;
}

}  // namespace Cooking
