// Devices that things are put on, and those that cook them there.
#pragma once

#include "cooking/device.h"
#include "engine/animation/animator.h"
#include "engine/graphics/particles.h"
#include "engine/sound/sound_source.h"

namespace Cooking {

class StorageDeviceSlot;

/// A table.
class StorageDevice : public Device {
 public:
  engine::Ref<engine::Object> workerPlace;  // for slots without their own
  int slotsUnlocked = 1;
  DESCRIBE(StorageDevice, Device, workerPlace, slotsUnlocked)

  const std::vector<engine::Ref<StorageDeviceSlot>>& slots() const { return slots_; }
  std::vector<GameProduct*> GetPlacedProducts() const;
  /// Returns an unlocked slot with nothing on it, or null.
  StorageDeviceSlot* FindFreeSlot() const;
  /// Whoever taps anywhere on the device means the nearest slot that is of use to the cook now.
  StorageDeviceSlot& SlotFor(const Worker& worker, engine::vec3 point) const;
  /// Shows as many slots as it has by now.
  void Init() override;
  void OnCreated() override;

 protected:
  void SetUpgradeValues(UpgradeEffect effect, float value) override;

 private:
  std::vector<engine::Ref<StorageDeviceSlot>> slots_;
};

/// A place for one thing, on a child of its device.
class StorageDeviceSlot : public engine::Component, public ITapObject {
 public:
  engine::Ref<engine::Object> pivot;        // where the thing lies; itself, if none is given
  engine::Ref<engine::Object> workerPlace;  // the device's, if none is given
  DESCRIBE(StorageDeviceSlot, engine::Component, pivot, workerPlace)

  /// What lies there; none if it is free.
  GameProduct* placedItem() const { return placed_; }
  StorageDevice& baseDevice() const { return *device_; }
  /// Destroys what lies there.
  virtual void Reset();

  engine::Object& GetSceneObject() override { return Owner(); }
  engine::vec3 GetWorkerPlace() override;
  ITapObject& Meant(const Worker& worker) override;
  bool CanTap(const Worker& worker) override;
  void OnInteraction(Worker& worker) override;
  void OnCreated() override;

 protected:
  virtual GameProduct* ToPlace(
      const Worker& worker) const;  // the first held thing that can go there
  virtual bool CanPickSomething(const Worker& worker) const;
  virtual GameProduct* ToCombine(const Worker& worker) const;
  virtual void StartWorking() {}
  virtual void GoIdle() {}
  void Put(GameProduct& product);

  engine::Ref<GameProduct> placed_;
  engine::Ref<StorageDevice> device_;
};

/// Cooks what is put there, and then burns it.
class TimeDevice : public StorageDevice {
 public:
  std::shared_ptr<engine::Sound> cookingClip, burningClip;  // again and again
  std::shared_ptr<engine::Sound> burnedClip, timerEndClip;
  float timeRequired = 6;  // seconds
  float burnTime = 10;
  DESCRIBE(TimeDevice, StorageDevice, cookingClip, burningClip, burnedClip, timerEndClip,
           timeRequired, burnTime)

  float GetTimeRequired() const;
  float GetBurnTime() const;

 protected:
  void SetUpgradeValues(UpgradeEffect effect, float value) override;
};

/// Its animator knows "working"; particles below it run meanwhile.
class TimeDeviceSlot : public StorageDeviceSlot {
 public:
  enum class Status { IDLE, COOKING, BURNING };

  /// The cook waits at the stove for what is ready so soon, in seconds.
  static constexpr float SOON = 2.5f;

  bool canBurn = true;
  engine::Ref<engine::Object> timerPivot;  // where its clock is seen; above it, if none is given
  DESCRIBE(TimeDeviceSlot, StorageDeviceSlot, canBurn, timerPivot)

  Status status() const { return status_; }
  /// Of what cooks or burns.
  const Clock& timer() const { return timer_; }
  engine::vec3 TimerPosition() const;

  bool CanTap(const Worker& worker) override;
  bool IsReady() override { return status_ != Status::COOKING; }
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
  // Its own, not those of the dish
  std::vector<engine::Ref<engine::ParticleSystem>> steam_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::SoundSource> noise_;
};
DESCRIBE_ENUM_IN(TimeDeviceSlot, Status, IDLE, COOKING, BURNING)

}  // namespace Cooking
