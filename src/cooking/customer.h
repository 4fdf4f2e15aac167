// The guests of a kitchen.
#pragma once

#include "cooking/contracts.h"
#include "cooking/walker.h"
#include "cooking/work_place.h"
#include "engine/animation/animator.h"
#include "engine/sound/sound.h"

namespace Cooking {

struct Wave;

/// Comes in, sits down, orders, and leaves happy or hungry. His animator knows "walking", "sit" and
/// "eat", "impatient" and "happy".
class Customer : public engine::Component, public ITapObject {
 public:
  enum class Status { COMING, WAITING, LEAVING_WITH_MEAL, LEAVING_WITH_ANGER, IDLE = 999 };

  engine::Ref<engine::Object> orderPivot;  // over his head
  bool randomizeSkin = true;
  float eatingTime = 3;  // seconds
  std::shared_ptr<engine::Sound> clientEnterClip, clientFailedClip, getCoinsClip;
  DESCRIBE(Customer, engine::Component, orderPivot, randomizeSkin, eatingTime, clientEnterClip,
           clientFailedClip, getCoinsClip)
  REQUIRED(orderPivot)

  Status status() const { return status_; }
  /// He has ordered, and waits: the time for an order panel with his `product` and his patience.
  bool HasOrdered() const { return status_ == Status::WAITING && ordered_; }
  GameProduct& product() const { return *product_; }
  const Clock& timer() const { return timer_; }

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
  void LeaveAngry();
  engine::Routine Eat(int money);
  void LeavePlace();

  Status status_ = Status::IDLE;
  engine::Ref<GameProduct> product_;
  Clock timer_;
  bool ordered_ = false;
  engine::Ref<engine::Object> seat_, moneyPlace_, workerPlace_, dish_;
  engine::vec3 startPosition_{0};
  engine::Ref<Walker> walker_;
  engine::Ref<engine::Animator> animator_;
};
DESCRIBE_ENUM_IN(Customer, Status, COMING, WAITING, LEAVING_WITH_MEAL, LEAVING_WITH_ANGER, IDLE)

/// Lets them in.
class CustomerSpawner : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Template>> customerTemplates;
  engine::Ref<engine::Object> spawnPoint;
  DESCRIBE(CustomerSpawner, engine::Component, customerTemplates, spawnPoint)
  REQUIRED(customerTemplates, spawnPoint)

  void InitWave();
  void EndWave() { isSpawning_ = false; }
  void OnFrame() override;

 private:
  void SpawnCustomer(const CustomerConfig& config);

  bool isSpawning_ = false;
  std::size_t customersSpawned_ = 0;
  float waveTimer_ = 0;
};

}  // namespace Cooking
