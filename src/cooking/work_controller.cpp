/*
 * Runs a kitchen's waves: it prepares one, counts its time, and at the end turns its earnings into
 * stored progress. GenerateWave must come before StartWave and Earn, because Earn and the running
 * timer use `wave` without checking that it exists. Starting, finishing and leaving a wave all go
 * through ClearWave, so each begins or ends with an emptied kitchen.
 */
#include "cooking/work_controller.h"

#include <algorithm>

namespace Cooking {

REGISTER_COMPONENT(WorkController)

namespace {
engine::Ref<WorkController> current;

}  // namespace

WorkController& WorkController::Current() { return *current; }
bool WorkController::Exists() { return static_cast<bool>(current); }

void WorkController::OnCreated() {
  current = this;
  workPlace = Owner().GetInChildren<WorkPlace>(engine::Search::All);
  worker = Owner().GetInChildren<Worker>(engine::Search::All);
  customerSpawner = Owner().GetInChildren<CustomerSpawner>(engine::Search::All);
  recipesList = Owner().GetInChildren<RecipesList>(engine::Search::All);
  mainCam = Owner().GetInChildren<engine::Camera>(engine::Search::All);
}

void WorkController::OnStart() { ResetKitchen(); }

void WorkController::GenerateWave() {
  const auto menu = recipesList->GetAvaibleProducts();
  std::vector<GameProduct*> newDishes;
  std::copy_if(menu.begin(), menu.end(), std::back_inserter(newDishes),
               [&](GameProduct* dish) { return !workData.WasProductTutorialShown(dish->Key()); });
  // The wave takes progress and patience as they are now. An upgrade bought between this call and
  // StartWave doesn't change the waiting times of its customers.
  wave = WaveGenerator{Settings(),
                       workData.prestigeLevel(),
                       workData.intensity(),
                       menu,
                       newDishes,
                       workPlace->GetPercentUpgradeEffectSummarized(UpgradeEffect::PATIENCE)}
             .GenerateWave();
}

void WorkController::StartWave() {
  // This sets running_ to false, so running_ must be set after it.
  ClearWave();
  customerSpawner->InitWave();
  running_ = true;
}

void WorkController::OnFrame() {
  if (!running_) return;
  if (!KitchenScreen::get().isTutorial()) wave->timer += engine::Clock::Delta();
  // If the wave is done while the screen isn't playing, the check repeats on later frames until it
  // is.
  if (wave->isDone() && KitchenScreen::get().isPlaying()) FinishWave();
}

void WorkController::Earn(int money) {
  wave->moneyCollected += money;
  wave->prestigeCollected += Settings().PrestigePerCustomer();
  ++wave->happyCustomers;
}

void WorkController::FinishWave() {
  const bool won = wave->GoalReached();
  // Read before SetPrestige, which may raise the level; the comparison below needs the old one.
  const int level = workData.prestigeLevel();
  // A new wave number begins a new kitchen day, so RefilledToday() and HadCoinsToday() turn false.
  workData.SetWave(workData.wave() + 1);
  workData.SetMoney(workData.money() + wave->moneyCollected +
                    (won ? wave->bonusGoal.bonusMoney : 0));
  // Only whole prestige is stored. In the default rounding mode, nearbyint takes halves to the
  // even neighbour: 2.5 counts as 2, and 3.5 as 4.
  workData.SetPrestige(workData.prestige() + std::nearbyint(wave->prestigeCollected) +
                       (won ? wave->bonusGoal.bonusPrestige : 0));
  if (workData.prestigeLevel() > level) wave->newLevel = workData.prestigeLevel();
  // The intensity goes round in a cycle: with a maximum of 3 it runs 0, 1, 2, 0. The lower bound
  // of 1 prevents a division by zero.
  const int intensities = std::max(Settings().MaxIntensity(), 1);
  workData.SetIntensity((workData.intensity() + 1) % intensities);
  for (auto* box : workPlace->GetDevicesOfType<BaseIngredientDevice>()) box->StorePortions();
  ClearWave();
  KitchenScreen::get().EndWave();
}

void WorkController::LeaveWave() {
  ClearWave();
  for (auto* box : workPlace->GetDevicesOfType<BaseIngredientDevice>()) box->ReturnPortions();
}

// Leaves `wave` itself in place, so its totals can still be read after the wave has finished.
void WorkController::ClearWave() {
  running_ = false;
  customerSpawner->EndWave();
  DestroyCustomers();
  ResetKitchen();
}

void WorkController::DestroyCustomers() {
  for (auto* customer : Owner().GetAllInChildren<Customer>(engine::Search::All))
    engine::Destroy(&customer->Owner());
}

void WorkController::ResetKitchen() {
  for (auto* device : workPlace->GetDevicesOfType<StorageDevice>())
    for (const auto& slot : device->slots()) slot->Reset();
  // heldProducts() returns a new vector, so DisposeHeldItem can shrink the cook's own list during
  // this loop.
  for (GameProduct* held : worker->heldProducts()) {
    worker->DisposeHeldItem(*held);
    engine::Destroy(&held->Owner());
  }
  worker->GoHome();
  workPlace->InitDevices();
  worker->Init();
}

int WorkController::BoxesToFill() const {
  const auto boxes = workPlace->GetDevicesOfType<BaseIngredientDevice>();
  return static_cast<int>(std::count_if(boxes.begin(), boxes.end(), [](const auto* box) {
    return box->portionsLeft() < box->portionsMax;
  }));
}

// Charges per box that isn't full, however many portions it lacks: at a price of 50, two such
// boxes cost 100.
int WorkController::CalculateRestockPrice() const {
  return workData.RefilledToday() ? Settings().GetRestockPrice() * BoxesToFill() : 0;
}

bool WorkController::TryToRefill() {
  // Must be calculated before RefillToday, which ends the free refill.
  const int price = CalculateRestockPrice();
  if (workData.money() < price) return false;
  // With all boxes full, the day's free refill isn't used up.
  if (BoxesToFill() == 0) return true;
  workData.SetMoney(workData.money() - price);
  workData.RefillToday();
  for (auto* box : workPlace->GetDevicesOfType<BaseIngredientDevice>()) box->Refill();
  return true;
}

void WorkController::AddGoldAndPrestige() {
  workData.SetPrestigeLevel(workData.prestigeLevel() + 1);
  workData.SetMoney(workData.money() + 1000);
}

}  // namespace Cooking
