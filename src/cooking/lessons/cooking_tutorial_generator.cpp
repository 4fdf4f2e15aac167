#include "cooking/lessons/cooking_tutorial_generator.h"

#include "common/core/fill_in.h"
#include "cooking/lessons/recipe_tutorial.h"
#include "cooking/work_controller.h"
#include "engine/canvas/button.h"
#include "framework/config/translations_manager.h"
#include "framework/states/state.h"

namespace Cooking {

REGISTER_COMPONENT(CookingTutorialGenerator)

using Common::Managers::Manager;
using Common::Managers::TranslationsManager;

namespace {

Worker& Cook() { return *WorkController::Current().worker; }

/// What the cook says at this step; for most there is no need of words of its own.
std::string Words(const std::string& key, const char* kind, const char* otherwise,
                  const CookingBaseObject& thing) {
  const std::string own = TranslationsManager::GetText("cooking.tut." + key, "");
  if (!own.empty()) return own;
  return Common::Utils::FillIn(
      TranslationsManager::GetText(std::string("cooking.tut.") + kind, otherwise),
      thing.TranslatedName());
}

StorageDeviceSlot* SlotWith(const std::string& key) {
  for (auto* device : WorkController::Current().workPlace->GetDevicesOfType<StorageDevice>())
    for (const auto& slot : device->slots())
      if (slot->placedItem() && slot->placedItem()->Key() == key) return slot;
  return nullptr;
}

bool Cooks(const StorageDeviceSlot& slot) {
  const auto* stove = dynamic_cast<const TimeDeviceSlot*>(&slot);
  return stove && stove->status() == TimeDeviceSlot::Status::COOKING;
}

}  // namespace

CookingTutorialGenerator::Step CookingTutorialGenerator::Tap(ITapObject& object,
                                                             const CookingBaseObject& seen,
                                                             std::string words) {
  return {.element = seen.Owner(),
          .words = std::move(words),
          .items = {seen.sprite},
          .tapped = [target = engine::Ref<ITapObject>(object)] {
            if (target && Cook().Queue().empty()) Cook().Tap(*target);
          }};
}

CookingTutorialGenerator::Step CookingTutorialGenerator::Take(StorageDeviceSlot& slot) {
  const GameProduct& product = *slot.placedItem();
  const bool cooks = Cooks(slot);
  Step step = Tap(slot, slot.baseDevice(),
                  cooks ? TranslationsManager::GetText("cooking.tut.wait", "One moment...")
                        : Words(product.Key(), "take", "Take it: {0}", product));
  step.items = {product.sprite};
  return step;
}

CookingTutorialGenerator::Step CookingTutorialGenerator::Use(const Recipe& recipe) {
  auto& kitchen = WorkController::Current();
  Device& device = *kitchen.workPlace->Find(recipe.device);
  const std::string key =
      recipe.product ? recipe.productScript()->Key() + "." + device.Key() : device.Key();
  auto* target = dynamic_cast<ITapObject*>(&device);
  if (auto* stove = dynamic_cast<StorageDevice*>(&device)) {
    for (const auto& slot : stove->slots())
      if (!target && slot->CanTap(*kitchen.worker)) target = slot;
    // All its places are taken.
    if (!target) return Take(*stove->slots().front());
  }
  Step step = Tap(*target, device,
                  recipe.product ? Words(key, "use", "Now use this: {0}", device)
                                 : Words(key, "take", "Take it: {0}", device));
  if (!recipe.product) return step;
  step.items.insert(step.items.begin(), recipe.productScript()->sprite);
  step.result = recipe.resultScript().sprite;
  return step;
}

CookingTutorialGenerator::Step CookingTutorialGenerator::NextForDish(const Customer& customer) {
  auto& kitchen = WorkController::Current();
  const GameProduct& dish = customer.product();
  if (kitchen.worker->Held(dish.Key())) {
    Step step =
        Tap(const_cast<Customer&>(customer), dish,
            TranslationsManager::GetText("cooking.tut.give.customer", "GIVE IT TO THE CUSTOMER"));
    step.element = customer.Owner();
    return step;
  }
  // Whatever of the last steps is done already needn't be done again.
  for (const Recipe* recipe : kitchen.recipesList->GetRecipesToProduct(dish)) {
    if (auto* slot = SlotWith(recipe->resultScript().Key())) return Take(*slot);
    if (recipe->product) {
      const std::string input = recipe->productScript()->Key();
      if (kitchen.worker->Held(input)) return Use(*recipe);
    } else if (kitchen.worker->CanPickSomething()) {
      return Use(*recipe);
    }
  }
  auto* trash = kitchen.workPlace->GetDevicesOfType<TrashDevice>().front();
  return Tap(*trash, *trash,
             TranslationsManager::GetText("cooking.tut.trash.6", "Put it to trash"));
}

void CookingTutorialGenerator::ShowTutorial(Customer& customer) {
  Begin([guest = engine::Ref<Customer>(customer)]() -> std::optional<Step> {
    if (!guest || !guest->HasOrdered()) return {};
    Step step = NextForDish(*guest);
    const auto& dish = guest->product().sprite;
    if (step.items.front() != dish) step.order = dish;
    return step;
  });
}

void CookingTutorialGenerator::ShowTrashTutorial() {
  auto& kitchen = WorkController::Current();
  StorageDevice* table = nullptr;
  for (auto* device : kitchen.workPlace->GetDevicesOfType<StorageDevice>())
    if (!table && !dynamic_cast<TimeDevice*>(device)) table = device;
  auto* trash = kitchen.workPlace->GetDevicesOfType<TrashDevice>().front();
  auto* box = dynamic_cast<TappableDevice*>(kitchen.workPlace->Find("pizza.base"));
  if (!table || !box) return;
  // Each step is over when the hands are as it wants them; where nothing is carried, with a press.
  Begin([=, at = std::make_shared<int>()]() -> std::optional<Step> {
    int& done = *at;
    const bool holds = !Cook().heldProducts().empty();
    if ((done == 1 && holds) || (done == 2 && !holds) || (done == 4 && holds)) ++done;
    if (done == 5 && !holds) return {};
    // The player may keep other things there.
    StorageDeviceSlot* found = nullptr;
    for (const auto& one : table->slots()) {
      const auto* item = one->placedItem();
      const bool fits = done < 3 ? !item : item && item->GetKey() == "ball.of.dough";
      if (!found && one->Owner().Active() && fits) found = one;
    }
    if (done != 5 && !found) return {};
    StorageDeviceSlot& slot = found ? *found : *table->slots().front();
    auto text = [](const char* key, const char* words) {
      return TranslationsManager::GetText(key, words);
    };
    switch (done) {
      case 0: {
        Step step = Tap(slot, *table,
                        text("cooking.tut.trash.1",
                             "If you need to put something down you can do it on this table"));
        step.tapped = [at] { ++*at; };
        return step;
      }
      case 1:
        return Tap(*box, *box, text("cooking.tut.trash.2", "Take pizza base"));
      case 2:
        return Tap(slot, *table, text("cooking.tut.trash.3", "Put it on the table"));
      case 3: {
        Step step = Tap(*trash, *trash,
                        text("cooking.tut.trash.4", "You can throw things away into the trashcan"));
        step.tapped = [at] { ++*at; };
        return step;
      }
      case 4:
        return Tap(slot, *table, text("cooking.tut.trash.5", "Take pizza base from the table"));
      default:
        return Tap(*trash, *trash, text("cooking.tut.trash.6", "Put it to trash"));
    }
  });
}

void CookingTutorialGenerator::ShowRecipeTutorial(Customer& customer, engine::Object& orderPanel) {
  Begin([this, guest = engine::Ref<Customer>(customer), panel = engine::Ref(orderPanel),
         seen = std::make_shared<bool>()]() -> std::optional<Step> {
    if (!guest || !panel || *seen) return {};
    return Step{.element = panel,
                .words = TranslationsManager::GetText("cooking.tut.recipe.1",
                                                      "Tap on customer's order to see the recipe"),
                .items = {guest->product().sprite},
                .tapped = [this, guest, seen] {
                  *seen = true;
                  ShowRecipe(guest->product());
                }};
  });
}

void CookingTutorialGenerator::Begin(Next next) {
  next_ = std::move(next);
  shown_.reset();
}

void CookingTutorialGenerator::OnFrame() {
  if (!next_) return;
  const auto step = next_();
  if (!step) {
    if (guide_) guide_->EndTutorial();
    next_ = nullptr;
  } else if (shownRecipe_) {  // is read first
    if (guide_) guide_->EndTutorial();
  } else if (shown_ != step) {
    Show(*step);
  }
}

void CookingTutorialGenerator::Show(const Step& step) {
  shown_ = step;
  if (!guide_) {
    guide_ = Owner().Add<GenericTutorial>();
    guide_->startMethod = GenericTutorial::TutorialStartMethod::CALLBACK;
    guide_->autoChangeSteps = false;
    guide_->infoPanelTemplate = panel;
    guide_->arrowTemplate = arrow;
    guide_->ended.Add(*this, [this] { shown_.reset(); });
  }
  guide_->tutorialSteps = {{.element = step.element,
                            .tutorialCallbacks = {{.action = step.tapped}},
                            .configInfoPanelAfterSpawn = [step](engine::Object& info) {
                              auto& words = *info.GetInChildren<RecipeTutorial>();
                              words.SetText(step.words);
                              for (const auto& item : step.items) words.AddItem(item);
                              if (step.result) words.AddResult(step.result);
                              if (step.order) words.SetOrder(step.order);
                            }}};
  guide_->StartTutorial();
}

engine::Button* CookingTutorialGenerator::OpenRecipe() const {
  return shownRecipe_ ? shownRecipe_->Get<engine::Button>() : nullptr;
}

void CookingTutorialGenerator::ShowRecipe(const GameProduct& product) {
  engine::Destroy(shownRecipe_.Get());
  shownRecipe_ = engine::Instantiate(*recipe, &Owner());
  auto& pictures = *shownRecipe_->GetInChildren<RecipeTutorial>();
  const auto& recipes = *WorkController::Current().recipesList;
  const auto steps = recipes.GetRecipesToProduct(product);
  std::shared_ptr<engine::Sprite> last;
  for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
    const auto sprite = recipes.deviceScript(**step)->GetSprite();
    if (sprite != last) pictures.AddItem(sprite);
    last = sprite;
  }
  pictures.AddResult(product.sprite);
  pictures.SetText(product.TranslatedName());
  kitchenWaits_ = Common::Claim(Manager::Get<Common::Managers::StateMachineManager>().paused);
  OpenRecipe()->clicked.Add(*this, [this] {
    engine::Destroy(shownRecipe_.Get());
    kitchenWaits_.Release();
  });
}

}  // namespace Cooking
