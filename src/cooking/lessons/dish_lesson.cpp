/*
 * Finds the next single thing that the player must do to make and serve a customer's dish. It
 * reads the kitchen anew at each call instead of recording earlier steps, so the player may work
 * in another order. Fetch goes backwards: it picks up a product that already stands somewhere, and
 * otherwise takes the recipe that makes it and moves on to the missing input. When the cook's
 * hands are in the way, a step to a table or trash can comes first.
 */
#include "cooking/lessons/dish_lesson.h"

#include "common/core/fill_in.h"
#include "framework/config/translations_manager.h"

namespace Cooking {

using Common::Managers::TranslationsManager;

namespace {

/// Returns the step's own text if the translations have one, else the general text with the name of
/// the object `named`.
std::string StepTextOr(const std::string& step, const std::string& general,
                       const CookingBaseObject& named) {
  return TranslationsManager::GetText("cooking.tut." + step,
                                      Common::Utils::FillIn(general, named.TranslatedName()));
}
std::string TakeText(const std::string& step, const CookingBaseObject& named) {
  return StepTextOr(step, TranslationsManager::GetText("cooking.tut.take", "TAKE {0}"), named);
}

/// Returns a step of the lesson that shows a recipe as "input + used = result".
LessonStep RecipeStep(const Recipe& recipe, const CookingBaseObject& used, ITapObject& target,
                      const CookingBaseObject& highlighted) {
  const GameProduct& input = *recipe.productScript();
  const std::string general = TranslationsManager::GetText("cooking.tut.use", "Now use this: {0}");
  LessonStep step = LessonStep::SendCookTo(
      target, highlighted, StepTextOr(input.Key() + "." + used.Key(), general, highlighted));
  step.items = {input.sprite, used.sprite};
  step.result = recipe.resultScript().sprite;
  return step;
}

TimeDeviceSlot::Status StatusOf(const StorageDeviceSlot& slot) {
  const auto* stove = dynamic_cast<const TimeDeviceSlot*>(&slot);
  return stove ? stove->status() : TimeDeviceSlot::Status::IDLE;
}

}  // namespace

DishLesson::Step DishLesson::GenerateTutorialStep() {
  if (!customer_) return {};
  const GameProduct& dish = customer_->product();
  // This comes before the check of HasOrdered, so that a dish is recorded even if its customer no
  // longer counts as waiting once he has paid.
  if (customer_->paid() > 0) kitchen_.workData.ProductTutorialShown(dish.Key());
  if (!customer_->HasOrdered()) return {};
  if (cook_.Held(dish.Key())) return GenerateGiveMealToCustomerStep();
  Step step = Fetch(dish);
  if (step && step->items.front() != dish.sprite) step->order = dish.sprite;
  return step;
}

LessonStep DishLesson::GenerateGiveMealToCustomerStep() const {
  LessonStep step = LessonStep::SendCookTo(
      *customer_, customer_->product(),
      TranslationsManager::GetText("cooking.tut.give.customer", "GIVE IT TO THE CUSTOMER"));
  step.element = customer_->Owner();
  return step;
}

DishLesson::Step DishLesson::Fetch(const GameProduct& product) const {
  if (auto* slot = FindDeviceWithProduct(product)) return GeneratePickupTutorialStep(*slot);
  // The product must have a recipe. The first in the list is the one that makes the product
  // itself.
  const Recipe& recipe = *kitchen_.recipesList->GetRecipesToProduct(product).front();
  IUsable* used = kitchen_.recipesList->deviceScript(recipe);
  const GameProduct* input = recipe.productScript();
  if (auto* other = dynamic_cast<GameProduct*>(used); other && input)
    return Combine(recipe, *other);
  // For fried meat with no raw meat at hand, this goes on to raw meat. A recipe without an input
  // ends the recursion.
  if (input && !cook_.Held(input->Key())) return Fetch(*input);
  auto* device = dynamic_cast<Device*>(used);
  if (!device) return {};
  // The device would take the first fitting product in the cook's hands. If that is the wrong one,
  // the cook must put it on a table first.
  if (const GameProduct* taken = cook_.FirstUsableOn(*device);
      taken && (!input || taken->Key() != input->Key()))
    return PutOnTable();
  return UseDevice(recipe, *device);
}

DishLesson::Step DishLesson::GeneratePickupTutorialStep(StorageDeviceSlot& slot) const {
  using enum TimeDeviceSlot::Status;
  if (!cook_.CanPickSomething()) return FreeAHand();
  const GameProduct& product = *slot.placedItem();
  // A product that still cooks gives a step that only asks to wait; a later call replaces its text
  // once the status has changed.
  const auto status = StatusOf(slot);
  LessonStep step = LessonStep::SendCookTo(
      slot, slot.baseDevice(),
      status == COOKING ? TranslationsManager::GetText("cooking.tut.wait", "One moment...")
                        : TakeText(status == BURNING ? "burn" : product.Key(), product));
  step.items = {product.sprite};
  return step;
}

DishLesson::Step DishLesson::UseDevice(const Recipe& recipe, Device& device) const {
  if (auto* stove = dynamic_cast<StorageDevice*>(&device)) {
    for (const auto& slot : stove->slots())
      if (!slot->placedItem() && slot->CanTap(cook_))
        return RecipeStep(recipe, device, *slot, device);
    // No slot can take the product. An occupied first slot is emptied to make room; if it is empty
    // but can't be used, there is no step, which ends the lesson.
    StorageDeviceSlot& taken = *stove->slots().front();
    return taken.placedItem() ? GeneratePickupTutorialStep(taken) : std::nullopt;
  }
  auto* box = dynamic_cast<ITapObject*>(&device);
  if (!box) return {};
  if (recipe.product) return RecipeStep(recipe, device, *box, device);
  // A recipe without an input hands out a new product, which needs a free hand.
  if (!cook_.CanPickSomething()) return FreeAHand();
  return LessonStep::SendCookTo(*box, device, TakeText(device.Key(), device));
}

DishLesson::Step DishLesson::Combine(const Recipe& recipe, const GameProduct& other) const {
  const GameProduct& input = *recipe.productScript();
  auto finishedOn = [this](const GameProduct& product) {
    StorageDeviceSlot* slot = FindDeviceWithProduct(product);
    return slot && slot->IsReady() ? slot : nullptr;
  };
  StorageDeviceSlot *inputSlot = finishedOn(input), *otherSlot = finishedOn(other);
  const bool holdsInput = cook_.Held(input.Key()), holdsOther = cook_.Held(other.Key());
  // The cook carries one half to the other, but only if that other half is finished.
  if (auto* slot = holdsInput && otherSlot ? otherSlot : holdsOther ? inputSlot : nullptr)
    return RecipeStep(recipe, other, *slot, slot->baseDevice());
  if (holdsInput && holdsOther) return PutOnTable();
  // If the input stands ready and the other product doesn't, the other is fetched first. With
  // finished dough on a table and no cheese, the step is to get cheese; once it is held, the code
  // above sends the cook to the dough.
  return Fetch(holdsInput || (inputSlot && !otherSlot) ? other : input);
}

DishLesson::Step DishLesson::PutOnTable() const {
  StorageDevice* table = kitchen_.workPlace->FindTable();
  StorageDeviceSlot* slot = table ? table->FindFreeSlot() : nullptr;
  if (!slot) return {};
  LessonStep step = LessonStep::SendCookTo(
      *slot, *table, TranslationsManager::GetText("cooking.tut.trash.3", "Put it on the table"));
  step.items = {cook_.heldProducts().front()->sprite};
  return step;
}

DishLesson::Step DishLesson::FreeAHand() const {
  // The table comes first because the product is kept there; the trash can is used only if no
  // table slot is free.
  if (Step step = PutOnTable()) return step;
  for (auto* trash : kitchen_.workPlace->GetDevicesOfType<TrashDevice>())
    return LessonStep::SendCookTo(
        *trash, *trash, TranslationsManager::GetText("cooking.tut.trash.6", "Put it to trash"));
  return {};
}

StorageDeviceSlot* DishLesson::FindDeviceWithProduct(const GameProduct& product) const {
  // Keys are compared, and a product that still cooks counts too; Combine therefore checks IsReady
  // itself.
  for (auto* device : kitchen_.workPlace->GetDevicesOfType<StorageDevice>())
    for (const auto& slot : device->slots())
      if (slot->placedItem() && slot->placedItem()->Key() == product.Key()) return slot;
  return nullptr;
}

}  // namespace Cooking
