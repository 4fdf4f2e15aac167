// The interfaces and records that the classes of a kitchen share.
//
// The game logic doesn't know any screen. A screen polls it every frame (`WorkController::wave`,
// each `Customer` and `TimeDeviceSlot`, `Worker::Queue`), and receives events through the port
// `KitchenScreen`.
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
  /// Returns the world position where the cook stands to use this object.
  virtual engine::vec3 GetWorkerPlace() = 0;
  /// Returns the object that the cook should really use when this tap's turn comes. A slot may
  /// redirect to a more useful slot of its device.
  virtual ITapObject& ActualTarget(const Worker&) { return *this; }
  /// True if the cook could use this object now, given what is in the cook's hands. It has no side
  /// effects.
  virtual bool CanTap(const Worker& worker) = 0;
  /// False while the cook has to wait here, for example until a stove has finished.
  virtual bool IsReady() { return true; }
  /// Makes the cook, who has arrived, use this object: take, put down, serve or throw away a
  /// product. It does nothing if `CanTap` is no longer true.
  virtual void OnInteraction(Worker& worker) = 0;
  /// Reacts when the player taps this object but the cook can't use it (`CanTap` is false), for
  /// example by showing a hint. By default the player is told that the cook's hands are full or
  /// that the object is of no use now.
  virtual void OnRefused(Worker& worker);
};

/// Something that a held product can be used on: a device, or another product.
struct IUsable {
  virtual ~IUsable() = default;
  virtual std::string GetKey() const = 0;
  virtual bool Unlocked() = 0;
  /// Returns the coins that this device or product adds to the price of a dish made with it.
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

/// A countdown. It doesn't run by itself: its owner subtracts the frame time from `timeLeft`.
struct Clock {
  float duration = 0;
  float timeLeft = 0;  // seconds; negative once it has run out

  Clock() = default;
  explicit Clock(float seconds) : duration(seconds), timeLeft(seconds) {}
  /// Returns the fraction of the countdown that has elapsed, from 0 to 1.
  float progress() const {
    return duration > 0 ? engine::Clamp01((duration - timeLeft) / duration) : 1;
  }
  bool isDone() const { return timeLeft < 0; }
};

/// One planned customer of a wave.
struct CustomerConfig {
  engine::Ref<GameProduct> product;  // the dish to order; it points into the dish's template
  /// When the customer arrives, in seconds into the wave, not counting time with no seat free.
  float spawnTime = 0;
  /// The seconds that the customer waits for the dish, before scaling by Customer::patience.
  float waitTime = 0;
};

/// The outcome of one customer's visit.
struct CustomerServedInfo {
  bool positive = false;  // true if the customer was served
  float timeLeft = 0;     // the fraction of patience left when served, 0..1
  float moneyLeft = 0;    // the coins that the customer paid
};

/// The money goal of a wave, and the bonus for reaching it.
struct BonusGoalInfo {
  int moneyRequired = 0;
  int bonusMoney = 0;
  float bonusPrestige = 0;
};

/// The port through which the kitchen's logic talks to its play screen. The defaults let tests play
/// a wave without a screen.
struct KitchenScreen : Common::Port<KitchenScreen> {
  virtual ~KitchenScreen() = default;
  /// True while the kitchen's play screen is the top screen. A finished wave ends only then.
  virtual bool isPlaying() { return true; }
  /// True while a lesson runs. Then patience and the wave's clock stand still, nothing burns, and
  /// no ingredient box runs out.
  virtual bool isTutorial() { return false; }
  /// Tells the screen that a customer has sat down and ordered, so that it can start a lesson. It
  /// doesn't show the order itself.
  virtual void ShowCustomerOrder(Customer&) {}
  /// Shows the recipe of a dish. Called when the player taps a customer without holding that dish.
  virtual void ShowRecipeTutorial(GameProduct&) {}
  /// Tells the player that the cook can't take another thing.
  virtual void OnHandsFull() {}
  /// Shows the player that the tap on this object is lost: the cook can't use the object now, or
  /// has enough to do.
  virtual void OnLostTap(ITapObject&) {}
  /// Offers the player to refill the ingredient boxes. Called when the cook finds one empty.
  virtual void OnFillIngredients() {}
  /// Opens the results screen. Called once a finished wave's earnings are stored;
  /// `WorkController::wave` still holds the results.
  virtual void EndWave() {}
};

}  // namespace Cooking
