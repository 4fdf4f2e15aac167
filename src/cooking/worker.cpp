/*
 * Moves the cook, carries out taps one after another, and manages the products in the cook's
 * hands. A tap waits in tappedQueue_ until FindTarget makes it target_ and sends the walker there;
 * OnFrame uses the object once the cook has arrived and it is ready. A held product is both an
 * entry of heldItems_ and a child of one of the productParents, and the two must be kept in step.
 */
#include "cooking/worker.h"

#include <algorithm>

#include "cooking/work_controller.h"
#include "engine/bodies/physics.h"

namespace Cooking {

REGISTER_COMPONENT(Worker)

void Worker::OnCreated() {
  walker_ = Owner().GetOrAdd<engine::Walker>();
  animator_ = Owner().GetInChildren<engine::Animator>();
  home_ = Owner().Position();
}

// Starts from baseSpeed each time, so repeated calls don't add up.
void Worker::Init() {
  walker_->speed =
      baseSpeed * WorkController::Current().workPlace->GetPercentUpgradeEffectSummarized(
                      UpgradeEffect::WALKING_SPEED);
}

// Tapped objects and walking

void ITapObject::OnRefused(Worker& worker) {
  if (worker.CanPickSomething())
    KitchenScreen::get().OnLostTap(*this);
  else
    KitchenScreen::get().OnHandsFull();
}

bool Worker::TapAt(engine::vec2 screenPoint) {
  const auto ray = WorkController::Current().mainCam->RayThrough(screenPoint);
  const auto hit = engine::Physics::Ray(ray.origin, ray.direction, 100,
                                        {engine::Layer::RaycastDefault, engine::Triggers::Ignored});
  if (!hit) return false;
  if (auto* object = hit->object->GetInParents<ITapObject>()) return Tap(*object);
  if (auto* device = hit->object->GetInParents<StorageDevice>())
    return Tap(device->SlotFor(*this, hit->point));
  // A tap on a bare spot only moves an idle cook; it must not lead the cook away from a job.
  if (target_ || !tappedQueue_.empty()) return false;
  walker_->GoTo(hit->point);
  return true;
}

bool Worker::Tap(ITapObject& object) {
  // Only an idle cook refuses at once. Otherwise the tap is queued and judged when its turn comes,
  // since earlier jobs can change what the cook holds.
  if (!target_ && tappedQueue_.empty() && !object.CanTap(*this)) {
    object.OnRefused(*this);
    // A refusal can still start a job, as when the cook waits for a dish on a stove, so the result
    // isn't simply false.
    return busy();
  }
  // The current target isn't in the queue, so one more job than the capacity can be pending.
  if (std::ssize(tappedQueue_) >= TAP_QUEUE_CAPACITY) {
    KitchenScreen::get().OnLostTap(object);
    return false;
  }
  AddToQueue(object);
  if (!target_) FindTarget();
  return true;
}

void Worker::AddToQueue(ITapObject& object) { tappedQueue_.push_back(object); }

// Replaces the target directly, without the queue or a CanTap check.
void Worker::WaitFor(ITapObject& object) {
  target_ = object;
  walker_->GoTo(object.GetWorkerPlace());
}

void Worker::GoHome() {
  ResetQueue();
  Owner().SetPosition(home_);
}

void Worker::ResetQueue() {
  tappedQueue_.clear();
  target_ = nullptr;
  // Otherwise the callback of a dropped job would run after a later one.
  onInteraction = nullptr;
  walker_->Stop();
}

std::vector<ITapObject*> Worker::Queue() const {
  std::vector<ITapObject*> queue;
  if (target_) queue.push_back(target_);
  for (const auto& object : tappedQueue_)
    if (object) queue.push_back(object);
  return queue;
}

void Worker::FindTarget() {
  // target_ is checked on each pass because OnRefused may set it through WaitFor.
  while (!tappedQueue_.empty() && !target_) {
    engine::Ref<ITapObject> next = tappedQueue_.front();
    tappedQueue_.pop_front();
    if (!next) continue;
    next = next->ActualTarget(*this);
    if (next->CanTap(*this))
      target_ = next;
    else
      next->OnRefused(*this);
  }
  if (target_) walker_->GoTo(target_->GetWorkerPlace());
}

void Worker::UseObject() {
  ITapObject& used = *target_;
  // Cleared before the interaction, so that a target set by OnInteraction isn't lost.
  target_ = nullptr;
  used.OnInteraction(*this);
  // The callback is taken out before it is called, so it runs once and may set a new one. The used
  // object must still exist here.
  if (auto callback = std::exchange(onInteraction, nullptr)) callback(used.GetSceneObject());
}

void Worker::DoAnotherJob() {
  const auto other = std::ranges::find_if(tappedQueue_, [this](const auto& object) {
    return object && object->IsReady() && object->CanTap(*this);
  });
  if (other == tappedQueue_.end()) return;
  // Brings the ready job to the front, then swaps it with the target. With target A and queue B,
  // C, D, where C is ready, the queue becomes C, B, D; then C is the target and A, B, D wait.
  std::rotate(tappedQueue_.begin(), other, other + 1);
  std::swap(tappedQueue_.front(), target_);
  walker_->GoTo(target_->GetWorkerPlace());
}

void Worker::OnFrame() {
  if (target_ && walker_->Arrived()) {
    // If the object isn't ready, the cook stays as long as CanTap holds, and otherwise looks for a
    // ready job in the queue.
    if (target_->IsReady())
      UseObject();
    else if (!target_->CanTap(*this))
      DoAnotherJob();
  }
  if (!target_) FindTarget();
  if (!animator_) return;
  animator_->SetBool("walking", !walker_->Arrived());
  animator_->SetBool("holding", !heldProducts().empty());
}

// Held products

std::vector<GameProduct*> Worker::heldProducts() const {
  std::vector<GameProduct*> held;
  for (const auto& product : heldItems_)
    if (product) held.push_back(product);
  return held;
}

GameProduct* Worker::Held(std::string_view key) const {
  for (GameProduct* product : heldProducts())
    if (product->Key() == key) return product;
  return nullptr;
}

GameProduct* Worker::FirstUsableOn(IUsable& usable) const {
  for (GameProduct* product : heldProducts())
    if (WorkController::Current().recipesList->CanUse(*product, usable)) return product;
  return nullptr;
}

bool Worker::CanPickSomething() const { return heldProducts().size() < productParents.size(); }

void Worker::Hold(GameProduct& product, engine::Object& hand) {
  engine::Object& thing = product.Owner();
  thing.SetParent(&hand, engine::Placement::KeepLocal);
  thing.SetLocalPosition(engine::vec3(0));
  thing.SetLocalRotation(engine::NoTurn);
}

// Does nothing if all hands are full, so callers should check CanPickSomething() first.
void Worker::PickUpProduct(GameProduct& product) {
  for (const auto& hand : productParents) {
    if (hand->GetInChildren<GameProduct>()) continue;
    Hold(product, *hand);
    heldItems_.push_back(product);
    return;
  }
}

// Only takes the product off the list, together with null entries. Its object stays in the hand
// until the caller moves or destroys it.
void Worker::DisposeHeldItem(GameProduct& product) {
  std::erase_if(heldItems_, [&](const auto& held) { return !held || held == &product; });
}

void Worker::ReplaceProduct(Device& device, GameProduct& product, IUsable* usable) {
  auto entry = std::find(heldItems_.begin(), heldItems_.end(), &product);
  if (entry == heldItems_.end()) return;
  // The old product is destroyed last: SpawnNewProduct receives it, and its parent is the hand for
  // the new one. The new product also takes over its place in the list.
  GameProduct& made = device.SpawnNewProduct(&product, usable);
  Hold(made, *product.Owner().Parent());
  *entry = made;
  engine::Destroy(&product.Owner());
}

}  // namespace Cooking
