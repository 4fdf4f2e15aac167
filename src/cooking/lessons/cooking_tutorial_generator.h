// Lessons of the kitchen: the one thing that matters now is seen, all else is dark.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "cooking/customer.h"
#include "cooking/recipes_list.h"
#include "cooking/storage_device.h"
#include "guides/generic_tutorial.h"

namespace Cooking {

/// Looks again and again what has to be done next. So it comes to its end whatever the player does
/// meanwhile, and ends early if its guest goes.
class CookingTutorialGenerator : public engine::Component {
 public:
  std::shared_ptr<engine::Template> panel, arrow;
  std::shared_ptr<engine::Template> recipe;  // covers the screen; has a RecipeTutorial and a Button
  DESCRIBE(CookingTutorialGenerator, engine::Component, panel, arrow, recipe)
  REQUIRED(panel, arrow, recipe)

  /// How a guest's dish is made, up to his table.
  void ShowTutorial(Customer& customer);
  /// Where things can be put down, and thrown away.
  void ShowTrashTutorial();
  /// That an order tells how it is made.
  void ShowRecipeTutorial(Customer& customer, engine::Object& orderPanel);
  /// All steps to a dish at once, until the player presses somewhere. Meanwhile the kitchen waits.
  void ShowRecipe(const GameProduct& product);
  /// What closes it; none if there is none.
  engine::Button* OpenRecipe() const;
  /// Also between two steps, and below another screen.
  bool IsRunning() const { return static_cast<bool>(next_); }

  void OnFrame() override;

 private:
  struct Step {
    engine::Ref<engine::Object> element;
    std::string words;
    std::vector<std::shared_ptr<engine::Sprite>> items;
    std::shared_ptr<engine::Sprite> result{};
    std::function<void()> tapped{};
    std::shared_ptr<engine::Sprite> order{};  // why all this is done

    bool operator==(const Step& other) const {
      return element == other.element && words == other.words && items == other.items;
    }
  };
  /// None: the lesson is over.
  using Next = std::function<std::optional<Step>()>;

  void Begin(Next next);
  void Show(const Step& step);
  static Step Tap(ITapObject& object, const CookingBaseObject& seen, std::string words);
  static Step Take(StorageDeviceSlot& slot);
  static Step Use(const Recipe& recipe);
  static Step NextForDish(const Customer& customer);

  Next next_;
  std::optional<Step> shown_;
  engine::Ref<GenericTutorial> guide_;
  engine::Ref<engine::Object> shownRecipe_;
  Common::Claim kitchenWaits_;
};

}  // namespace Cooking
