/*
 * Spawns the guests of a wave and takes each one from the door to the seat and out again.
 * CustomerSpawner compares its clock with the wave's list, creates a guest and hands it a free
 * place. From then on Customer::OnFrame() moves the guest through its states, while routines cover
 * the timed parts: eating and showing a mood. During those the status is IDLE, which keeps
 * OnFrame() from changing it. Earnings and results go to the current WorkController, orders to the
 * KitchenScreen.
 */
#include "cooking/customer.h"

#include <algorithm>

#include "cooking/work_controller.h"
#include "framework/audio/mixers_manager.h"
#include "mobs/human_mob.h"
#include "player/looks/player_graphic.h"

namespace Cooking {

REGISTER_COMPONENT(Customer)
REGISTER_COMPONENT(CustomerSpawner)

using Gameplay::Audio::MixersManager;

void Customer::OnCreated() {
  animator_ = Owner().GetInChildren<engine::Animator>();
  if (!randomizeSkin) return;
  const int skin = HumanMob::FindRandomSkin(engine::Random::Value());
  // A negative skin index means that none was found; the figure then keeps the look of its
  // template.
  if (auto* figure = Owner().GetInChildren<PlayerGraphic>(); figure && skin >= 0)
    figure->SetWholeBodyl(skin);
}

void Customer::Init(WorkPlace::CustomerPlace& place, const CustomerConfig& config) {
  place.customer = this;
  seat_ = place.place;
  moneyPlace_ = place.moneyPlace;
  workerPlace_ = place.workerPlace;
  product_ = config.product;
  // Example: a waitTime of 20 and a patience of 1.5 give the guest 30 seconds.
  timer_ = Clock(config.waitTime * patience);
  // Remembered as the exit: LeavePlace() sends the guest back here, where OnFrame() destroys him.
  startPosition_ = Owner().Position();
  walker_ = Owner().GetOrAdd<engine::Walker>();
  walker_->GoTo(seat_->Position());
  status_ = Status::COMING;
}

void Customer::OnFrame() {
  const bool lesson = KitchenScreen::get().isTutorial();
  switch (status_) {
    case Status::COMING:
      if (walker_->Arrived()) SitDown();
      break;
    case Status::WAITING:
      // During the tutorial, a seated guest neither orders by himself nor loses waiting time.
      if (lesson) break;
      if (!ordered_) {
        MakeOrder();
      } else if (timer_.timeLeft -= engine::Clock::Delta(); timer_.isDone()) {
        StartRoutine(LeaveAngry());
      }
      break;
    case Status::LEAVING_WITH_MEAL:
    case Status::LEAVING_WITH_ANGER:
      if (walker_->Arrived()) engine::Destroy(&Owner());
      break;
    case Status::IDLE:
      break;
  }
  if (!animator_) return;
  // IDLE counts as sitting, because the guest eats and shows his mood on the seat, before
  // LeavePlace() changes the status.
  animator_->SetBool("sit", status_ == Status::IDLE || status_ == Status::WAITING);
  animator_->SetBool("walking", status_ == Status::COMING || !HasSeat());
}

void Customer::SitDown() {
  // The walker stays off while the guest sits, so that it doesn't move him from the seat's
  // position. LeavePlace() turns it on again.
  walker_->SetEnabled(false);
  Owner().SetPosition(seat_->Position());
  Owner().SetRotation(seat_->Rotation());
  status_ = Status::WAITING;
}

void Customer::MakeOrder() {
  ordered_ = true;
  MixersManager::Play(clientEnterClip);
  KitchenScreen::get().ShowCustomerOrder(*this);
}

void Customer::ShowMood(std::string_view trigger) {
  if (animator_) animator_->SetTrigger(trigger);
}

engine::Routine Customer::LeaveAngry() {
  // Must be set before the wait: in WAITING, OnFrame() would start this routine again and the
  // guest could still be served.
  status_ = Status::IDLE;
  WorkController::Current().wave->NotifyCustomerLeftHungry();
  ShowMood("impatient");
  MixersManager::Play(clientFailedClip);
  co_await engine::Seconds(1);
  LeavePlace(Status::LEAVING_WITH_ANGER);
}

engine::vec3 Customer::GetWorkerPlace() { return workerPlace_->Position(); }

bool Customer::CanTap(const Worker& worker) { return HasOrdered() && worker.Held(product_->Key()); }

void Customer::OnRefused(Worker&) {
  if (HasOrdered())
    KitchenScreen::get().ShowRecipeTutorial(*product_);
  else
    KitchenScreen::get().OnLostTap(*this);
}

void Customer::OnInteraction(Worker& worker) {
  // The guest may have given up while the cook was walking to him.
  if (!CanTap(worker)) return;
  GameProduct& dish = *worker.Held(product_->Key());
  const int money = CalculateMoney(dish);
  // This only takes the dish out of the worker's hands. Its object lives on, moves to the table
  // and is destroyed by Eat().
  worker.DisposeHeldItem(dish);
  dish_ = dish.Owner();
  dish_->SetParent(moneyPlace_, engine::Placement::KeepLocal);
  dish_->SetLocalPosition(engine::vec3(0));
  dish_->SetLocalRotation(engine::NoTurn);
  // The coins are earned at once, but the wave hears of the served guest only after the meal, in
  // LeaveHappy().
  WorkController::Current().Earn(money);
  MixersManager::Play(getCoinsClip);
  paid_ = money;
  StartRoutine(Eat(money));
}

int Customer::CalculateMoney(const GameProduct& dish) const {
  const auto price = static_cast<float>(dish.Price());
  // A guest who is served within half of his waiting time leaves a tip.
  const float quickness = std::max(0.5f - timer_.progress(), 0.0f);
  const float tips =
      generosity *
      WorkController::Current().workPlace->GetPercentUpgradeEffectSummarized(UpgradeEffect::TIPS);
  // Example: price 100, progress 0.2, generosity 1 and a TIPS effect of 1.5 give 100 + 0.3 * 100 *
  // 1.5 = 145. From progress 0.5 on, only the price is paid.
  return engine::RoundToInt(price + quickness * price * tips);
}

engine::Routine Customer::Eat(int money) {
  // Leaving WAITING stops the countdown and makes CanTap() false, so a second dish can't be handed
  // over.
  status_ = Status::IDLE;
  if (animator_) animator_->SetBool("eat", true);
  co_await engine::Seconds(eatingTime);
  engine::Destroy(dish_.Get());
  StartRoutine(LeaveHappy(money));
}

engine::Routine Customer::LeaveHappy(int money) {
  if (animator_) animator_->SetBool("eat", false);
  // The timer has stood still since the dish was served, so this passes on the share of patience
  // left at that moment, not after the meal.
  WorkController::Current().wave->NotifyCustomerServed(money, 1 - timer_.progress());
  ShowMood("happy");
  co_await engine::Seconds(1);
  LeavePlace(Status::LEAVING_WITH_MEAL);
}

void Customer::LeavePlace(Status status) {
  status_ = status;
  walker_->SetEnabled(true);
  walker_->GoTo(startPosition_);
}

// The dish hangs below the money place, not below the guest, so it wouldn't disappear with a guest
// who is destroyed during the meal.
void Customer::OnDestroyed() { engine::Destroy(dish_.Get()); }

// Spawning

void CustomerSpawner::OnCreated() {
  customerTemplates_ = engine::LoadAll<engine::Template>(guests);
}

std::vector<std::shared_ptr<engine::Template>> CustomerSpawner::KindsOn(int day) const {
  std::vector<std::shared_ptr<engine::Template>> kinds;
  std::copy_if(customerTemplates_.begin(), customerTemplates_.end(), std::back_inserter(kinds),
               [day](const auto& kind) { return kind->template Get<Customer>()->fromDay <= day; });
  return kinds;
}

// On day 1 no kind counts as new. If several kinds share a day, the first one in the loaded list
// is returned.
std::shared_ptr<engine::Template> CustomerSpawner::NewOn(int day) const {
  for (const auto& kind : customerTemplates_)
    if (day > 1 && kind->Get<Customer>()->fromDay == day) return kind;
  return nullptr;
}

void CustomerSpawner::InitWave() {
  isSpawning_ = true;
  customersSpawned_ = 0;
  waveTimer_ = 0;
}

void CustomerSpawner::OnFrame() {
  auto& kitchen = WorkController::Current();
  if (!isSpawning_ || KitchenScreen::get().isTutorial() || !kitchen.workPlace->AnySpotFree())
    return;
  const auto& customers = kitchen.wave->customers;
  // Ends only the spawning; guests who are still in the kitchen carry on.
  if (customersSpawned_ >= customers.size()) return EndWave();
  waveTimer_ += engine::Clock::Delta();
  // Spawn times count from the start of the wave, not from the previous guest, as the clock isn't
  // reset in between. Time spent without a free seat delays all later arrivals. At most one guest
  // comes in each frame.
  if (waveTimer_ > customers[customersSpawned_].spawnTime)
    SpawnCustomer(customers[customersSpawned_++]);
}

void CustomerSpawner::SpawnCustomer(const CustomerConfig& config) {
  auto& kitchen = WorkController::Current();
  // The stored wave counts from 0, days from 1: wave 2 is day 3.
  const int day = kitchen.workData.wave() + 1;
  auto kinds = KindsOn(day);
  // If a new kind of guest appears on this day, the first guest is of that kind. The later guests
  // are of kinds that aren't in the kitchen yet, if possible.
  if (const auto newKind = NewOn(day); newKind && customersSpawned_ == 1) {
    // The counter was raised before this call, so 1 stands for the first guest of the wave.
    kinds = {newKind};
  } else {
    // Kept as a fallback for when each possible kind is already present. Kinds are matched by
    // object name, so a spawned guest must keep the name of its prototype. Guests on their way out
    // count as well.
    const auto all = kinds;
    for (auto* other : kitchen.Owner().GetAllInChildren<Customer>())
      std::erase_if(kinds,
                    [&](const auto& k) { return k->Prototype().Name() == other->Owner().Name(); });
    if (kinds.empty()) kinds = all;
  }
  // The result is used as an index, so at least one template needs a fromDay that isn't later than
  // this day.
  const int kind = engine::Random::Range(0, static_cast<int>(kinds.size()));
  engine::Object& guest = engine::Instantiate(kinds[kind]->Prototype(), spawnPoint->Position(),
                                              spawnPoint->Rotation(), &kitchen.Owner());
  // The place is used without a null check, because OnFrame() calls this only after AnySpotFree()
  // was true.
  guest.Get<Customer>()->Init(*kitchen.workPlace->GetFreeCustomerPlace(), config);
}

}  // namespace Cooking
