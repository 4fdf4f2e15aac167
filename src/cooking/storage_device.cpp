/*
 * Moves products between a cook's hands and the slots of tables and stoves. A tap goes to the best
 * slot of the device, which then takes a held product, combines it with the one that lies there,
 * or gives that one up. Stove slots use the same steps with stricter conditions and add a timer:
 * placing a product starts the cooking, and each frame counts down until the product is swapped
 * for its next form. Upgrades only set numbers on the device; the slots become active in Init, so
 * it has to run after a change of capacity.
 */
#include "cooking/storage_device.h"

#include <algorithm>
#include <span>

#include "cooking/work_controller.h"
#include "framework/audio/mixers_manager.h"

namespace Cooking {

REGISTER_COMPONENT(StorageDevice)
REGISTER_COMPONENT(StorageDeviceSlot)
REGISTER_COMPONENT(TimeDevice)
REGISTER_COMPONENT(TimeDeviceSlot)

// Tables

void StorageDevice::OnCreated() {
  for (auto* slot : Owner().GetAllInChildren<StorageDeviceSlot>(engine::Search::All))
    slots_.push_back(slot);
}

std::vector<GameProduct*> StorageDevice::GetPlacedProducts() const {
  std::vector<GameProduct*> placed;
  for (const auto& slot : slots_)
    if (slot->placedItem()) placed.push_back(slot->placedItem());
  return placed;
}

StorageDeviceSlot* StorageDevice::FindFreeSlot() const {
  for (const auto& slot : slots_)
    if (slot->Owner().Active() && !slot->placedItem()) return slot;
  return nullptr;
}

StorageDeviceSlot& StorageDevice::SlotFor(const Worker& worker, engine::vec3 point) const {
  // Slots open in the order in which OnCreated found them. The limit keeps the span inside the
  // list if the upgrade allows more slots than exist. At least one slot must be unlocked, since
  // the result is dereferenced.
  const auto unlocked =
      std::span(slots_).first(std::min<std::size_t>(slotsUnlocked, slots_.size()));
  return **std::ranges::min_element(unlocked, {}, [&](const auto& slot) {
    // The best slot is one that the cook can use now, preferably with a finished dish. If he can
    // use none, a slot that is cooking is preferred to an empty one.
    const bool useful = slot->CanTap(worker);
    // False sorts before true, so usable slots come first. Among them a ready slot wins, while
    // among the unusable ones a slot that isn't ready wins. The distance only breaks ties.
    return std::tuple(!useful, useful != slot->IsReady(),
                      glm::distance(slot->Owner().Position(), point));
  });
}

void StorageDevice::SetUpgradeValues(UpgradeEffect effect, float value) {
  if (effect == UpgradeEffect::CAPACITY) slotsUnlocked = static_cast<int>(value);
}

void StorageDevice::Init() {
  Device::Init();
  for (int i = 0; i < std::ssize(slots_); ++i) slots_[i]->Owner().SetActive(i < slotsUnlocked);
}

void StorageDeviceSlot::OnCreated() {
  device_ = Owner().GetInParents<StorageDevice>(engine::Search::All);
}

engine::vec3 StorageDeviceSlot::GetWorkerPlace() {
  // A slot's own standing place takes precedence over the one that the whole device shares.
  return (workerPlace ? workerPlace : device_->workerPlace)->Position();
}

ITapObject& StorageDeviceSlot::ActualTarget(const Worker& worker) {
  // The tapped slot only supplies the position, so a tap on a full slot can end at a free one
  // beside it.
  return device_->SlotFor(worker, Owner().Position());
}

void StorageDeviceSlot::Reset() {
  if (placed_) engine::Destroy(&placed_->Owner());
  placed_ = nullptr;
}

GameProduct* StorageDeviceSlot::ToPlace(const Worker& worker) const {
  const auto held = worker.heldProducts();
  return held.empty() ? nullptr : held.front();
}
bool StorageDeviceSlot::CanPickSomething(const Worker& worker) const {
  return placed_ && worker.CanPickSomething();
}
GameProduct* StorageDeviceSlot::ToCombine(const Worker& worker) const {
  return placed_ ? worker.FirstUsableOn(*placed_) : nullptr;
}

bool StorageDeviceSlot::CanTap(const Worker& worker) {
  return Owner().Active() &&
         ((!placed_ && ToPlace(worker)) || ToCombine(worker) || CanPickSomething(worker));
}

void StorageDeviceSlot::OnInteraction(Worker& worker) {
  if (!CanTap(worker)) return;
  if (!placed_) {
    GameProduct& product = *ToPlace(worker);
    worker.DisposeHeldItem(product);
    Put(product);
    StartWorking();
    return;
  }
  GameProduct& placed = *placed_;
  // Combining is tried before picking up, so a cook who could do both merges the two products.
  if (GameProduct* held = ToCombine(worker)) {
    worker.ReplaceProduct(*device_, *held, &placed);
    // ReplaceProduct still receives the placed product, so it may be destroyed only afterwards.
    engine::Destroy(&placed.Owner());
  } else {
    worker.PickUpProduct(placed);
  }
  placed_ = nullptr;
  GoIdle();
}

void StorageDeviceSlot::Put(GameProduct& product) {
  placed_ = product;
  engine::Object& thing = product.Owner();
  thing.SetParent(pivot ? pivot.Get() : &Owner(), engine::Placement::KeepLocal);
  // With no offset and no turn, the product sits exactly on the pivot, wherever it was held
  // before.
  thing.SetLocalPosition(engine::vec3(0));
  thing.SetLocalRotation(engine::NoTurn);
}

// Stoves

float TimeDevice::GetTimeRequired() const {
  // Lessons use a short fixed time, whatever the upgrades say.
  return KitchenScreen::get().isTutorial() ? 3 : timeRequired;
}
float TimeDevice::GetBurnTime() const {
  // At 9999 seconds, more than two and a half hours, a dish practically can't burn during a
  // lesson.
  return KitchenScreen::get().isTutorial() ? 9999 : burnTime;
}

void TimeDevice::SetUpgradeValues(UpgradeEffect effect, float value) {
  StorageDevice::SetUpgradeValues(effect, value);
  if (effect == UpgradeEffect::SPEED) timeRequired = value;
  if (effect == UpgradeEffect::BURN_TIME) burnTime = value;
}

engine::vec3 TimeDeviceSlot::TimerPosition() const {
  return timerPivot ? timerPivot->Position() : Owner().Position() + engine::Up * 0.6f;
}

GameProduct* TimeDeviceSlot::ToPlace(const Worker& worker) const {
  return worker.FirstUsableOn(*device_);
}
bool TimeDeviceSlot::CanPickSomething(const Worker& worker) const {
  // The base check comes before canBePickedUp because it makes sure that placed_ isn't null. A
  // burning dish passes the status check, so it can still be saved.
  return status_ != Status::COOKING && StorageDeviceSlot::CanPickSomething(worker) &&
         placed_->canBePickedUp;
}
GameProduct* TimeDeviceSlot::ToCombine(const Worker& worker) const {
  return status_ != Status::COOKING ? StorageDeviceSlot::ToCombine(worker) : nullptr;
}

bool TimeDeviceSlot::CanTap(const Worker& worker) {
  const bool soon = status_ == Status::COOKING && timer_.timeLeft < SOON;
  return StorageDeviceSlot::CanTap(worker) || (soon && worker.CanPickSomething());
}

void TimeDeviceSlot::OnRefused(Worker& worker) {
  if (status_ == Status::COOKING && worker.CanPickSomething()) return worker.WaitFor(*this);
  if (placed_) return StorageDeviceSlot::OnRefused(worker);
  const auto held = worker.heldProducts();
  // Looks for the first held product that can't be ordered yet, which is one that still needs
  // work. The slot is empty here, so the refusal means that this stove has no use for it, and the
  // recipe lesson can show what is missing.
  const auto begun = std::ranges::find(held, false, &GameProduct::canBeOrdered);
  if (begun == held.end()) return StorageDeviceSlot::OnRefused(worker);
  if (auto* dish = WorkController::Current().recipesList->FindDishFor(**begun, *device_))
    KitchenScreen::get().ShowRecipeTutorial(*dish);
}

void TimeDeviceSlot::StartWorking() { Begin(Status::COOKING, timeDevice().GetTimeRequired()); }

void TimeDeviceSlot::Begin(Status status, float seconds) {
  status_ = status;
  timer_ = Clock(seconds);
  ShowWork();
}

void TimeDeviceSlot::Reset() {
  StorageDeviceSlot::Reset();
  GoIdle();
}

void TimeDeviceSlot::OnFrame() {
  if (status_ == Status::IDLE) return;
  timer_.timeLeft -= engine::Clock::Delta();
  if (!timer_.isDone()) return;
  const bool wasCooking = status_ == Status::COOKING;
  // A finished dish has no further recipe on a stove, so it becomes the burnt dish here.
  GameProduct& before = *placed_;
  Put(timeDevice().SpawnNewProduct(&before));
  engine::Destroy(&before.Owner());
  using Gameplay::Audio::MixersManager;
  MixersManager::Play(wasCooking ? timeDevice().timerEndClip : timeDevice().burnedClip);
  // A dish that can burn starts a second countdown, which ends in this same code with wasCooking
  // false. With 5 seconds to cook and 4 to burn, it is burnt after about 9.
  if (wasCooking && canBurn)
    Begin(Status::BURNING, timeDevice().GetBurnTime());
  else
    Begin(Status::IDLE, 0);
}

void TimeDeviceSlot::OnCreated() {
  StorageDeviceSlot::OnCreated();
  for (auto* particles : Owner().GetAllInChildren<engine::ParticleSystem>())
    steam_.push_back(particles);
  animator_ = Owner().GetInChildren<engine::Animator>();
  noise_ = Owner().GetInChildren<engine::SoundSource>();
}

void TimeDeviceSlot::ShowWork() {
  const bool works = status_ != Status::IDLE;
  if (animator_) animator_->SetBool("working", works);
  for (const auto& particles : steam_) works ? particles->Play() : particles->Stop();
  if (!noise_) return;
  // The sound stops before its clip changes, so that cooking doesn't go on sounding while the dish
  // burns. An idle slot also gets a clip here, but doesn't play it.
  noise_->Stop();
  noise_->clip = status_ == Status::COOKING ? timeDevice().cookingClip : timeDevice().burningClip;
  if (works && noise_->clip) noise_->Play();
}

}  // namespace Cooking
