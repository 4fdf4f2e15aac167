// The guests of a kitchen.
#pragma once

#include <string_view>

#include "cooking/contracts.h"
#include "cooking/work_place.h"
#include "engine/animation/animator.h"
#include "engine/navigation/floor.h"
#include "engine/sound/sound.h"

namespace Cooking {

struct Wave;

/// Comes in, sits down, orders, and leaves happy or hungry. His animator knows
/// "walking", "sit" and "eat", "impatient" and "happy".
class Customer : public engine::Component, public ITapObject {
 public:
  enum class Status { COMING, WAITING, LEAVING_WITH_MEAL, LEAVING_WITH_ANGER, IDLE = 999 };

  engine::Ref<engine::Object> orderPivot;  // over his head
  bool randomizeSkin = true;
  float eatingTime = 3;  // seconds
  int fromDay = 1;       // on which his kind comes for the first time
  float patience = 1;    // so many times as long as others
  float generosity = 1;  // and as large are his tips
  std::shared_ptr<engine::Sound> clientEnterClip, clientFailedClip, getCoinsClip;
  DESCRIBE(Customer, engine::Component, orderPivot, randomizeSkin, eatingTime, fromDay, patience,
           generosity, clientEnterClip, clientFailedClip, getCoinsClip)
  REQUIRED(orderPivot)

  Status status() const { return status_; }
  /// His seat is his own until he gets up.
  bool HasSeat() const {
    return status_ != Status::LEAVING_WITH_MEAL && status_ != Status::LEAVING_WITH_ANGER;
  }
  /// He has ordered, and waits: the time for an order panel with his `product`
  /// and his patience.
  bool HasOrdered() const { return status_ == Status::WAITING && ordered_; }
  GameProduct& product() const { return *product_; }
  const Clock& timer() const { return timer_; }
  /// Once he has his dish.
  int paid() const { return paid_; }

  /// Lets him go to a seat, which is his until he leaves it.
  void Init(WorkPlace::CustomerPlace& place, const CustomerConfig& config);
  /// What he would pay for it now.
  int CalculateMoney(const GameProduct& dish) const;

  engine::Object& GetSceneObject() override { return Owner(); }
  engine::vec3 GetWorkerPlace() override;
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;
  /// Shows how his dish is made.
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

/// Lets them in.
class CustomerSpawner : public engine::Component {
 public:
  std::string guests = "cooking/guests";  // the folder of their templates
  engine::Ref<engine::Object> spawnPoint;
  DESCRIBE(CustomerSpawner, engine::Component, guests, spawnPoint)
  REQUIRED(spawnPoint)

  /// The kinds that come on a day, counted from 1.
  std::vector<std::shared_ptr<engine::Template>> KindsOn(int day) const;
  /// The kind that comes for the first time then; none on the first day.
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
