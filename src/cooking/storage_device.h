// Tables and stoves, and their slots.
#pragma once

#include "cooking/device.h"
#include "engine/animation/animator.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"

namespace Cooking {

class StorageDeviceSlot;

/// A device with slots on which the cook can put products down, such as a table.
class StorageDevice : public Device {
 public:
  /// Where the cook stands to use a slot that has no `workerPlace` of its own.
  engine::Ref<engine::Object> workerPlace;
  int slotsUnlocked = 1;
  DESCRIBE(StorageDevice, Device, workerPlace, slotsUnlocked)

  const std::vector<engine::Ref<StorageDeviceSlot>>& slots() const { return slots_; }
  std::vector<GameProduct*> GetPlacedProducts() const;
  /// Returns an unlocked slot with nothing on it, or null.
  StorageDeviceSlot* FindFreeSlot() const;
  /// Returns the unlocked slot that a tap at this world point selects: the nearest one, with
  /// priority for those that the cook can use.
  StorageDeviceSlot& SlotFor(const Worker& worker, engine::vec3 point) const;
  /// Applies the current upgrade level, and activates as many slots as it has unlocked.
  void Init() override;
  void OnCreated() override;

 protected:
  void SetUpgradeValues(UpgradeEffect effect, float value) override;

 private:
  std::vector<engine::Ref<StorageDeviceSlot>> slots_;
};

/// A place for one product on a table or a stove. It goes on a child object of its StorageDevice.
class StorageDeviceSlot : public engine::Component, public ITapObject {
 public:
  engine::Ref<engine::Object> pivot;        // the product's parent; if null, this object
  engine::Ref<engine::Object> workerPlace;  // where the cook stands; the device's place if null
  DESCRIBE(StorageDeviceSlot, engine::Component, pivot, workerPlace)

  /// Returns the product on the slot, or null if the slot is empty.
  GameProduct* placedItem() const { return placed_; }
  StorageDevice& baseDevice() const { return *device_; }
  /// Destroys the product on the slot.
  virtual void Reset();

  engine::Object& GetSceneObject() override { return Owner(); }
  engine::vec3 GetWorkerPlace() override;
  ITapObject& ActualTarget(const Worker& worker) override;
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;
  void OnCreated() override;

 protected:
  /// Returns the first held product that can be put on this slot, or null.
  virtual GameProduct* ToPlace(const Worker& worker) const;
  virtual bool CanPickSomething(const Worker& worker) const;
  /// Returns the first held product that can be combined with the one on this slot, or null.
  virtual GameProduct* ToCombine(const Worker& worker) const;
  virtual void StartWorking() {}  // called after the cook has put a product down
  virtual void GoIdle() {}        // called after the cook has emptied the slot
  void Put(GameProduct& product);

  engine::Ref<GameProduct> placed_;
  engine::Ref<StorageDevice> device_;
};

/// A stove: it cooks the products on its slots, and burns them if they are left there.
class TimeDevice : public StorageDevice {
 public:
  /// Sounds that loop while a product cooks or burns.
  std::shared_ptr<engine::Sound> cookingClip, burningClip;
  std::shared_ptr<engine::Sound> burnedClip, timerEndClip;
  float timeRequired = 6;  // seconds to cook a product; a SPEED upgrade effect overwrites it
  float burnTime = 10;
  DESCRIBE(TimeDevice, StorageDevice, cookingClip, burningClip, burnedClip, timerEndClip,
           timeRequired, burnTime)

  float GetTimeRequired() const;
  float GetBurnTime() const;

 protected:
  void SetUpgradeValues(UpgradeEffect effect, float value) override;
};

/// A stove's slot. While it cooks or burns, it plays the particles below it and sets the bool
/// "working" of its animator.
class TimeDeviceSlot : public StorageDeviceSlot {
 public:
  enum class Status { IDLE, COOKING, BURNING };

  /// A dish that will be done within this many seconds can be tapped already; the cook waits for
  /// it.
  static constexpr float SOON = 2.5f;

  bool canBurn = true;
  /// Where the slot's cooking timer is shown; above the slot if null.
  engine::Ref<engine::Object> timerPivot;
  DESCRIBE(TimeDeviceSlot, StorageDeviceSlot, canBurn, timerPivot)

  Status status() const { return status_; }
  /// Returns the countdown of the current cooking or burning.
  const Clock& timer() const { return timer_; }
  engine::vec3 TimerPosition() const;

  bool CanTap(const Worker& worker) override;
  bool IsReady() override { return status_ != Status::COOKING; }
  /// Waits for a dish that cooks here. If the cook holds something that an empty stove doesn't
  /// take, such as a pizza without tomatoes, shows the recipe that it belongs to.
  void OnRefused(Worker& worker) override;
  void Reset() override;
  void OnCreated() override;
  void OnFrame() override;

 protected:
  GameProduct* ToPlace(const Worker& worker) const override;
  bool CanPickSomething(const Worker& worker) const override;
  GameProduct* ToCombine(const Worker& worker) const override;
  void StartWorking() override;
  void GoIdle() override { Begin(Status::IDLE, 0); }

 private:
  TimeDevice& timeDevice() const { return static_cast<TimeDevice&>(*device_); }
  void Begin(Status status, float seconds);
  void ShowWork();

  Status status_ = Status::IDLE;
  Clock timer_;
  // The slot's effects. They are looked up at creation, so that those of a dish aren't among them.
  std::vector<engine::Ref<engine::ParticleSystem>> steam_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::SoundSource> noise_;
};
DESCRIBE_ENUM_IN(TimeDeviceSlot, Status, IDLE, COOKING, BURNING)

}  // namespace Cooking
