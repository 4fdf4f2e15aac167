#pragma once

#include "cooking/lessons/lesson.h"
#include "cooking/work_controller.h"

namespace Cooking {

/// Teaches how a customer's dish is made and served. The dish counts as taught only once the
/// customer has it, so an abandoned lesson is repeated.
class DishLesson : public Lesson {
 public:
  explicit DishLesson(Customer& customer) : customer_(customer) {}
  std::optional<LessonStep> GenerateTutorialStep() override;

 private:
  /// A lesson step, or empty if the kitchen lacks what the step needs, such as a table.
  using Step = std::optional<LessonStep>;

  LessonStep GenerateGiveMealToCustomerStep() const;
  /// Returns the lesson's next step towards getting the product into the cook's hand.
  Step Fetch(const GameProduct& product) const;
  Step GeneratePickupTutorialStep(StorageDeviceSlot& slot) const;
  Step UseDevice(const Recipe& recipe, Device& device) const;
  /// Returns the lesson's next step for a recipe that combines two products: one must lie on a slot
  /// while the cook holds the other.
  Step Combine(const Recipe& recipe, const GameProduct& other) const;
  Step PutOnTable() const;
  Step FreeAHand() const;
  /// Returns a slot on which such a product lies or cooks, or null.
  StorageDeviceSlot* FindDeviceWithProduct(const GameProduct& product) const;

  engine::Ref<Customer> customer_;
  WorkController& kitchen_ = WorkController::Current();
  Worker& cook_ = *kitchen_.worker;
};

}  // namespace Cooking
