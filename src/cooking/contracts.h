// What the parts of a kitchen agree on: who can be tapped, used and carried,
// the records of a day, and what the rules tell whoever shows them.
//
// The rules never know a screen. A screen reads them each frame: the day in
// `WorkController::wave`, orders and patience in each `Customer`, clocks and
// dishes in each `TimeDeviceSlot`, and whom the cook goes to in
// `Worker::Queue`. News that it must not miss come to it by `KitchenScreen`.
#pragma once

#include <memory>
#include <string>

#include "common/core/port.h"
#include "engine/core/math.h"
#include "engine/core/object.h"
#include "engine/core/ref.h"

namespace engine {
class Sprite;
}

namespace Cooking {

class Customer;
class GameProduct;
class Worker;

/// Something that the cook walks to and uses.
struct ITapObject {
  virtual ~ITapObject() = default;
  virtual engine::Object& GetSceneObject() = 0;
  /// Where the cook stands to use it.
  virtual engine::vec3 GetWorkerPlace() = 0;
  /// What the player means by it, once its turn comes: another place of the same device, perhaps.
  virtual ITapObject& Meant(const Worker&) { return *this; }
  /// Whether the cook could use it now, with what he holds. Asking changes
  /// nothing.
  virtual bool CanTap(const Worker& worker) = 0;
  /// The cook who stands there waits until then; a moment at most.
  virtual bool IsReady() { return true; }
  /// The cook has arrived. Does nothing if `CanTap` no longer holds.
  virtual void OnInteraction(Worker& worker) = 0;
  /// The player asked for it in vain, which may tell him what is missing.
  virtual void OnRefused(Worker&) {}
};

/// Something that a held product can be used on: a device, or another product.
struct IUsable {
  virtual ~IUsable() = default;
  virtual std::string GetKey() const = 0;
  virtual bool Unlocked() = 0;
  /// What it adds to the price of a dish.
  virtual int GetPrice() const = 0;
  virtual std::shared_ptr<engine::Sprite> GetSprite() const = 0;
};

/// Something that the cook carries, or puts down.
struct IPickable {
  virtual ~IPickable() = default;
  virtual engine::Object& GetSceneObject() = 0;
  virtual GameProduct& GetProduct() = 0;
  virtual std::string GetKey() const = 0;
};

/// Runs down in game time, as whoever has it says.
struct Clock {
  float duration = 0;
  float timeLeft = 0;  // seconds; below 0 at the end

  Clock() = default;
  explicit Clock(float seconds) : duration(seconds), timeLeft(seconds) {}
  /// 0 at the beginning, 1 at the end.
  float progress() const {
    return duration > 0 ? engine::Clamp01((duration - timeLeft) / duration) : 1;
  }
  bool isDone() const { return timeLeft < 0; }
};

/// A guest of the coming day.
struct CustomerConfig {
  engine::Ref<GameProduct> product;  // of the template: what he will order
  float spawnTime = 0;               // seconds after the day began
  float waitTime = 0;                // seconds that he is patient
};

/// A guest who has left.
struct CustomerServedInfo {
  bool positive = false;  // he was served
  float timeLeft = 0;     // the share of his patience that was left then
  float moneyLeft = 0;    // what he paid
};

/// What a day must bring, and what the player gets for it.
struct BonusGoalInfo {
  int moneyRequired = 0;
  int bonusMoney = 0;
  float bonusPrestige = 0;
};

/// Whoever shows the kitchen. Without one, days are played all the same.
struct KitchenScreen : Common::Port<KitchenScreen> {
  virtual ~KitchenScreen() = default;
  /// The kitchen is what the player sees and taps; a day ends only then.
  virtual bool isPlaying() { return true; }
  /// A lesson runs: guests and the day's clock wait, nothing burns, and no box
  /// gets empty.
  virtual bool isTutorial() { return false; }
  /// A guest has sat down and wants his `product`. May begin a lesson.
  virtual void ShowCustomerOrder(Customer&) {}
  /// The player wants to know how this is made.
  virtual void ShowRecipeTutorial(GameProduct&) {}
  /// The cook reached into an empty box.
  virtual void OnFillIngredients() {}
  /// The day is over and booked; `WorkController::wave` still tells how it
  /// went.
  virtual void EndWave() {}
};

}  // namespace Cooking
