// The devices of a kitchen, and the seats of its guests.
#pragma once

#include "cooking/device.h"

namespace Cooking {

class Customer;
class StorageDevice;

class WorkPlace : public engine::Component {
 public:
  struct CustomerPlace {
    engine::Ref<engine::Object> place;        // the seat
    engine::Ref<engine::Object> moneyPlace;   // where his dish stands
    engine::Ref<engine::Object> workerPlace;  // where the cook serves him
    int fromPrestige = 1;                     // the level that opens it
    DESCRIBE(CustomerPlace, void, place, moneyPlace, workerPlace, fromPrestige)

    engine::Ref<Customer> customer;  // who has it, or had it last
    bool isFree() const;
  };

  std::vector<CustomerPlace> customerPlaces;
  DESCRIBE(WorkPlace, engine::Component, customerPlaces)

  /// All of them, also those that the player doesn't have yet.
  const std::vector<engine::Ref<Device>>& devices() const { return devices_; }
  template <class T>
  std::vector<T*> GetDevicesOfType() const {
    std::vector<T*> found;
    for (Device* device : devices_)
      if (T* one = dynamic_cast<T*>(device)) found.push_back(one);
    return found;
  }
  /// None if there is none.
  Device* Find(std::string_view key) const;
  /// Returns the first unlocked storage device that doesn't cook, or null.
  StorageDevice* FindTable() const;
  /// Shows those that the player has, as they are now.
  void InitDevices();

  /// None if all are taken.
  CustomerPlace* GetFreeCustomerPlace();
  bool AnySpotFree() const;

  /// Returns the sum of an effect's values over all unlocked devices that have it.
  float GetUpgradeEffectSummarized(UpgradeEffect effect) const;
  /// What all devices that the player has do together: 1.1 and 1.2 make 1.3.
  float GetPercentUpgradeEffectSummarized(UpgradeEffect effect) const;

  void OnCreated() override;

 private:
  std::vector<float> UpgradeValues(UpgradeEffect effect) const;

  std::vector<engine::Ref<Device>> devices_;
};

}  // namespace Cooking
