// The cook. The player taps what he shall go to, and he does it one after the
// other.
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
  static constexpr int TAP_QUEUE_CAPACITY = 3;  // behind the one that he is on his way to

  std::vector<engine::Ref<engine::Object>> productParents;  // his hands
  float baseSpeed = 4.5f;                                   // units a second
  DESCRIBE(Worker, engine::Component, productParents, baseSpeed)
  REQUIRED(productParents)

  /// The player touched this point of the picture: the cook goes to what is
  /// there. False if that is in vain.
  bool TapAt(engine::vec2 screenPoint);
  /// The player touched this. It waits in the queue; what can't be used when
  /// its turn comes is left out. A cook at rest refuses at once.
  bool Tap(ITapObject& object);
  /// However many wait.
  void AddToQueue(ITapObject& object);
  /// Goes there although it isn't ready yet, and meanwhile does what else he is asked for.
  void WaitFor(ITapObject& object);
  void ResetQueue();
  /// He is back at once where he stood at first, whatever the day has bought or moved.
  void GoHome();
  /// Whom he goes to, the present one first.
  std::vector<ITapObject*> Queue() const;
  bool busy() const { return static_cast<bool>(target_); }
  /// Called once, with what he uses next.
  std::function<void(engine::Object&)> onInteraction;

  // What he holds, in the order he took it
  std::vector<GameProduct*> heldProducts() const;
  GameProduct* Held(std::string_view key) const;
  /// Returns the first held product that has a recipe with `usable`, or null.
  GameProduct* FirstUsableOn(IUsable& usable) const;
  bool CanPickSomething() const;
  void PickUpProduct(GameProduct& product);
  /// He lets go of it; it is the caller's now.
  void DisposeHeldItem(GameProduct& product);
  /// The device makes something of it, which takes its place.
  void ReplaceProduct(Device& device, GameProduct& product, IUsable* usable = nullptr);

  /// Walks as fast as the devices let him.
  void Init();
  void OnCreated() override;
  void OnFrame() override;

 private:
  void Hold(GameProduct& product, engine::Object& hand);
  void FindTarget();
  void UseObject();
  void FillTheWait();

  engine::vec3 home_{0};
  engine::Ref<engine::Walker> walker_;
  engine::Ref<engine::Animator> animator_;
  std::deque<engine::Ref<ITapObject>> tappedQueue_;
  engine::Ref<ITapObject> target_;
  std::vector<engine::Ref<GameProduct>> heldItems_;
};

}  // namespace Cooking
