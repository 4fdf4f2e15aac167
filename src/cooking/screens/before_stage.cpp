/*
 * Runs the screen between two days, from which the player restocks, visits the shop or starts the
 * day. Opening it generates a wave, whose goal is shown next to the ingredient boxes.
 * InitConnector redraws the whole view, both on opening and when the player returns from another
 * screen, while a restock redraws only the button and the boxes. Exclamation marks are tied to
 * devices by key, so that opening the shop can clear them.
 */
#include "cooking/screens/before_stage.h"

#include <algorithm>

#include "cooking/cooking_manager.h"
#include "cooking/screens/cooking_gameplay_state.h"
#include "cooking/screens/exclamation_marks.h"
#include "cooking/screens/upgrades.h"
#include "cooking/work_controller.h"
#include "engine/core/log.h"
#include "framework/devtools/developer_mode.h"

using Cooking::BaseIngredientDevice, Cooking::Device, Cooking::WorkController;

namespace GameUI {

REGISTER_COMPONENT(FoodPreviewItem)

void FoodPreviewItem::Init(BaseIngredientDevice& device) {
  const bool owned = device.Unlocked();
  // A box is either owned, for sale or locked. At prestige level 3, an unowned box that requires 3
  // is for sale and shows its price, while one that requires 4 is locked and shows that level.
  const bool forSale =
      !owned && device.GetPrestigeRequired() <= WorkController::Current().workData.prestigeLevel();
  image->sprite = device.sprite;
  image->color.a = owned ? 1 : 0.5f;
  lockedGO->SetActive(!owned && !forSale);
  prestigeRequired->Owner().SetActive(!owned && !forSale);
  FillIn(*prestigeRequired, std::to_string(device.GetPrestigeRequired()));
  price->Owner().Parent()->SetActive(forSale);
  price->text = std::to_string(device.GetUnlockPrice());
  stock->Owner().SetActive(owned);
  stock->text = engine::Join(device.portionsLeft(), "/", device.portionsMax);
  // Nothing here sets the colour back, so an item is meant for a single Init. SpawnFoodPreviews
  // creates new items each time.
  if (device.portionsLeft() == 0) stock->color = {0.88f, 0.22f, 0.18f, 1};
}

}  // namespace GameUI

namespace States {

REGISTER_COMPONENT(CookingBeforeStageStateConnector)
REGISTER_COMPONENT(CookingBeforeStageState)

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

namespace {
// Marks are shown and cleared under this key, so both sides must take it from here.
std::string MarkOf(const Device& device) { return "cooking.before.stage." + device.Key(); }

/// Opens the shop, which has marks of its own, and removes those that led to it.
void OpenShop(const StartParameterPtr& parameter = nullptr) {
  for (const auto& device : WorkController::Current().workPlace->devices())
    ExclamationMarkController::ClearMarksWithKey(MarkOf(*device));
  Manager::Get<StateMachineManager>().PushState<CookingUpgradesState>(parameter);
}

void OpenShopAt(Device& device) {
  auto parameter = std::make_shared<CookingUpgradesStartParameter>();
  parameter->device = device;
  OpenShop(parameter);
}
}  // namespace

void CookingBeforeStageState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  // InitConnector reads the goal of the wave, so the wave has to be generated first.
  WorkController::Current().GenerateWave();
  auto& view = *connector();
  view.startButton->clicked.Add(*this, [this] { StartDay(); });
  view.restockButton->clicked.Add(*this, [this] { OnRestock(); });
  view.upgradesButton->clicked.Add(*this, [] { OpenShop(); });
  view.leaveButton->clicked.Add(*this,
                                [] { Manager::Get<Cooking::CookingManager>().LeaveKitchen(); });
  view.leaveButton->Owner().SetActive(Cooking::Settings().IsLeaveButtonEnabled());
  const auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  view.devAddGoldAndPrestige->Owner().SetActive(developer && developer->isDeveloper());
  // More prestige can put locked boxes up for sale, so the whole view is drawn again.
  view.devAddGoldAndPrestige->clicked.Add(*this, [this] {
    WorkController::Current().AddGoldAndPrestige();
    InitConnector();
  });
  InitConnector();
}

// A screen that lay on top, such as the shop, may have changed which devices are owned and how
// much is in stock.
void CookingBeforeStageState::UnfreezeState() {
  PellmorScreen::UnfreezeState();
  InitConnector();
}

// The previews must exist before the marks, because ShowExclamationMarks looks them up by name.
void CookingBeforeStageState::InitConnector() {
  const auto& kitchen = WorkController::Current();
  connector()->todaysGoal->text = std::to_string(kitchen.wave->bonusGoal.moneyRequired);
  // The screen announces the coming day: with wave() at 3 it shows day 4.
  FillIn(*connector()->dayNumber, std::to_string(kitchen.workData.wave() + 1));
  UpdateRestockButton();
  SpawnFoodPreviews();
  ShowExclamationMarks();
}

void CookingBeforeStageState::UpdateRestockButton() {
  const auto boxes = WorkController::Current().workPlace->GetDevicesOfType<BaseIngredientDevice>();
  // Without boxes all_of is true, so the stock counts as full and the button is disabled.
  const bool full = std::all_of(boxes.begin(), boxes.end(), [](const auto* box) {
    return box->portionsLeft() >= box->portionsMax;
  });
  const int price = WorkController::Current().CalculateRestockPrice();
  auto& view = *connector();
  view.restockFoodPrice->text = std::to_string(price);
  // At most one of these signs shows. If portions are missing, a price of 20 selects the one for a
  // paid restock and a price of 0 the free one.
  view.fullyRestockedGO->SetActive(full);
  view.notFullyRestockedGO->SetActive(!full && price > 0);
  view.freeGO->SetActive(!full && price == 0);
  view.restockButton->interactable = !full;
}

void CookingBeforeStageState::SpawnFoodPreviews() {
  auto& view = *connector();
  // The old items have to go at once: new ones get the same names, and a search by name could
  // otherwise find an old one.
  for (engine::Object* old : view.foodPreviews->Children()) engine::DestroyNow(old);
  auto boxes = WorkController::Current().workPlace->GetDevicesOfType<BaseIngredientDevice>();
  // A stable sort keeps boxes with equal requirements in the kitchen's order, so they don't swap
  // places when the row is rebuilt.
  std::stable_sort(boxes.begin(), boxes.end(), [](const auto* a, const auto* b) {
    return a->GetPrestigeRequired() < b->GetPrestigeRequired();
  });
  for (auto* box : boxes) {
    auto& item = engine::Instantiate(*view.foodPreview, view.foodPreviews);
    // ShowExclamationMarks finds the picture of a device by this name.
    item.SetName(box->Key());
    item.SetActive(true);
    item.Get<GameUI::FoodPreviewItem>()->Init(*box);
    // The handler holds a plain pointer, so the box must outlive its item.
    item.Get<engine::Button>()->clicked.Add(*this, [box] { OpenShopAt(*box); });
  }
}

// Shows an exclamation mark on the upgrades button when a new device can be bought. If the device
// is a box of ingredients, its picture on this screen gets a mark, too.
void CookingBeforeStageState::ShowExclamationMarks() {
  auto& kitchen = WorkController::Current();
  for (const auto& device : kitchen.workPlace->devices())
    if (!device->Unlocked() && device->GetPrestigeRequired() <= kitchen.workData.prestigeLevel()) {
      // If no mark is added to the upgrades button, the picture gets none either.
      if (!ExclamationMarkController::ShowExclamationMark(MarkOf(*device),
                                                          connector()->upgradesButton->Owner()))
        continue;
      if (engine::Object* food = connector()->foodPreviews->Find(device->Key()))
        ExclamationMarkController::CreateMark(*food);
    }
}

// A refill that fails leads to the offer of an ad and leaves the view as it is. After a successful
// one the stock and the price have changed, but not the goal or the day.
void CookingBeforeStageState::OnRestock() {
  if (!WorkController::Current().TryToRefill()) return GameUI::CookingTopBar::OnWatchAd();
  UpdateRestockButton();
  SpawnFoodPreviews();
}

void CookingBeforeStageState::StartDay() {
  // The day's guests and orders are generated again, because the player may have unlocked new
  // dishes since this screen opened.
  WorkController::Current().GenerateWave();
  Manager::Get<StateMachineManager>().SetState<CookingGameplayState>();
}

}  // namespace States
