// The customers of a kitchen, and their spawner.
#pragma once

#include <string_view>

#include "cooking/contracts.h"
#include "cooking/work_place.h"
#include "engine/animation/animator.h"
#include "engine/navigation/floor.h"
#include "engine/sound/sound.h"

namespace Cooking {

struct Wave;

/// A guest who walks in, sits down, orders, and leaves either fed or angry. It drives the bools
/// "walking", "sit" and "eat" and the triggers "impatient" and "happy" of the first Animator below
/// it (see content/cooking/guest.controller).
class Customer : public engine::Component, public ITapObject {
 public:
  enum class Status { COMING, WAITING, LEAVING_WITH_MEAL, LEAVING_WITH_ANGER, IDLE = 999 };

  engine::Ref<engine::Object> orderPivot;  // where the order panel is shown
  bool randomizeSkin = true;
  float eatingTime = 3;  // seconds that the customer takes to eat
  int fromDay = 1;       // the first day on which this kind of guest can come
  float patience = 1;    // multiplies the time that this guest waits for the dish
  float generosity = 1;  // multiplies the tip that this customer pays
  std::shared_ptr<engine::Sound> clientEnterClip, clientFailedClip, getCoinsClip;
  DESCRIBE(Customer, engine::Component, orderPivot, randomizeSkin, eatingTime, fromDay, patience,
           generosity, clientEnterClip, clientFailedClip, getCoinsClip)
  REQUIRED(orderPivot)

  Status status() const { return status_; }
  /// True from spawning until the customer gets up to leave.
  bool HasSeat() const {
    return status_ != Status::LEAVING_WITH_MEAL && status_ != Status::LEAVING_WITH_ANGER;
  }
  /// True from the customer's order until the dish is served or the patience runs out.
  bool HasOrdered() const { return status_ == Status::WAITING && ordered_; }
  GameProduct& product() const { return *product_; }
  const Clock& timer() const { return timer_; }
  /// Returns the coins that the customer paid, or 0 before being served.
  int paid() const { return paid_; }

  /// Reserves the seat for this customer, and starts the walk to it.
  void Init(WorkPlace::CustomerPlace& place, const CustomerConfig& config);
  /// Returns the price of the dish plus the tip, if it were served right now.
  int CalculateMoney(const GameProduct& dish) const;

  engine::Object& GetSceneObject() override { return Owner(); }
  engine::vec3 GetWorkerPlace() override;
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;
  /// Shows the recipe of the ordered dish, if the customer is waiting for one.
  void OnRefused(Worker& worker) override;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void SitDown();
  void MakeOrder();
  engine::Routine Eat(int money);
  engine::Routine LeaveHappy(int money);
  engine::Routine LeaveAngry();
  void LeavePlace(Status status);
  void ShowMood(std::string_view trigger);

  Status status_ = Status::IDLE;
  engine::Ref<GameProduct> product_;
  Clock timer_;
  bool ordered_ = false;
  int paid_ = 0;
  engine::Ref<engine::Object> seat_, moneyPlace_, workerPlace_, dish_;
  engine::vec3 startPosition_{0};
  engine::Ref<engine::Walker> walker_;
  engine::Ref<engine::Animator> animator_;
};
DESCRIBE_ENUM_IN(Customer, Status, COMING, WAITING, LEAVING_WITH_MEAL, LEAVING_WITH_ANGER, IDLE)

/// Spawns the customers of a wave at their arrival times. Its clock waits while no seat is free.
class CustomerSpawner : public engine::Component {
 public:
  std::string guests = "cooking/guests";  // the folder with one template for each kind of guest
  engine::Ref<engine::Object> spawnPoint;
  DESCRIBE(CustomerSpawner, engine::Component, guests, spawnPoint)
  REQUIRED(spawnPoint)

  /// Returns the kinds of guests that can come on a day. Days are counted from 1.
  std::vector<std::shared_ptr<engine::Template>> KindsOn(int day) const;
  /// Returns the kind of guest that first appears on this day, or null. Day 1 has none.
  std::shared_ptr<engine::Template> NewOn(int day) const;

  void InitWave();
  void EndWave() { isSpawning_ = false; }
  void OnCreated() override;
  void OnFrame() override;

 private:
  void SpawnCustomer(const CustomerConfig& config);

  std::vector<std::shared_ptr<engine::Template>> customerTemplates_;
  bool isSpawning_ = false;
  std::size_t customersSpawned_ = 0;
  float waveTimer_ = 0;
};

}  // namespace Cooking
