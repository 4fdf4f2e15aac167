// The cook. The player's taps form a queue, and the cook walks to each object in turn and uses it.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "cooking/contracts.h"
#include "engine/animation/animator.h"
#include "engine/navigation/floor.h"

namespace Cooking {

class Device;

class Worker : public engine::Component {
 public:
  /// The most taps that can wait, not counting the current target.
  static constexpr int TAP_QUEUE_CAPACITY = 3;

  std::vector<engine::Ref<engine::Object>> productParents;  // the hands; each holds one product
  float baseSpeed = 4.5f;  // walking speed before upgrades, in units a second
  DESCRIBE(Worker, engine::Component, productParents, baseSpeed)
  REQUIRED(productParents)

  /// Handles a tap at a screen position: queues the object there, or lets an idle cook walk to the
  /// floor there. Returns false if the cook got no new job.
  bool TapAt(engine::vec2 screenPoint);
  /// Queues an object for the cook, who skips it if it can't be used when its turn comes. Returns
  /// false if the queue is full, or if an idle cook can neither use the object nor wait for it.
  bool Tap(ITapObject& object);
  /// Adds an object to the cook's job queue, even if the queue is full.
  void AddToQueue(ITapObject& object);
  /// Sends the cook to an object that isn't ready yet. While waiting for it, the cook does other
  /// queued jobs.
  void WaitFor(ITapObject& object);
  void ResetQueue();
  /// Clears the queue and teleports the cook to the starting position.
  void GoHome();
  /// Returns the object that the cook is heading for, followed by those queued for the cook.
  std::vector<ITapObject*> Queue() const;
  bool busy() const { return static_cast<bool>(target_); }
  /// A one-shot callback, called with the next object that the cook uses.
  std::function<void(engine::Object&)> onInteraction;

  // Returns the held products, in the order in which they were picked up.
  std::vector<GameProduct*> heldProducts() const;
  GameProduct* Held(std::string_view key) const;
  /// Returns the first held product that has a recipe with `usable`, or null.
  GameProduct* FirstUsableOn(IUsable& usable) const;
  bool CanPickSomething() const;
  void PickUpProduct(GameProduct& product);
  /// Removes a product from the hands. The caller must reparent or destroy it.
  void DisposeHeldItem(GameProduct& product);
  /// Replaces a product in the cook's hands with what the device makes of it. `usable` is the
  /// second product when two are combined, and null otherwise.
  void ReplaceProduct(Device& device, GameProduct& product, IUsable* usable = nullptr);

  /// Sets the walking speed from `baseSpeed` and the kitchen's upgrades.
  void Init();
  void OnCreated() override;
  void OnFrame() override;

 private:
  void Hold(GameProduct& product, engine::Object& hand);
  void FindTarget();
  void UseObject();
  /// Leaves an object that isn't ready yet for a queued one that the cook can use now.
  void DoAnotherJob();

  engine::vec3 home_{0};
  engine::Ref<engine::Walker> walker_;
  engine::Ref<engine::Animator> animator_;
  std::deque<engine::Ref<ITapObject>> tappedQueue_;
  engine::Ref<ITapObject> target_;
  std::vector<engine::Ref<GameProduct>> heldItems_;
};

}  // namespace Cooking
