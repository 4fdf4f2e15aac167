// The devices of a kitchen, and the seats of its guests.
#pragma once

#include "cooking/device.h"

namespace Cooking {

class Customer;
class StorageDevice;

class WorkPlace : public engine::Component {
 public:
  struct CustomerPlace {
    engine::Ref<engine::Object> place;        // where the customer sits
    engine::Ref<engine::Object> moneyPlace;   // where the served dish is put
    engine::Ref<engine::Object> workerPlace;  // where the cook stands to serve
    int fromPrestige = 1;                     // the prestige level that unlocks the seat
    DESCRIBE(CustomerPlace, void, place, moneyPlace, workerPlace, fromPrestige)

    engine::Ref<Customer> customer;  // the seat's current or last occupant
    bool isFree() const;
  };

  std::vector<CustomerPlace> customerPlaces;
  DESCRIBE(WorkPlace, engine::Component, customerPlaces)

  /// Returns all devices, including the locked ones.
  const std::vector<engine::Ref<Device>>& devices() const { return devices_; }
  template <class T>
  std::vector<T*> GetDevicesOfType() const {
    std::vector<T*> found;
    for (Device* device : devices_)
      if (T* one = dynamic_cast<T*>(device)) found.push_back(one);
    return found;
  }
  /// Returns the kitchen device whose Key() is `key`, such as "pizza-oven", or null.
  Device* Find(std::string_view key) const;
  /// Returns the first unlocked storage device that doesn't cook, or null.
  StorageDevice* FindTable() const;
  /// Activates the unlocked devices, deactivates the others, and applies their upgrade levels.
  void InitDevices();

  /// Returns a random free seat, or null if all are taken or still locked.
  CustomerPlace* GetFreeCustomerPlace();
  bool AnySpotFree() const;

  /// Returns the sum of an effect's values over all unlocked devices that have it.
  float GetUpgradeEffectSummarized(UpgradeEffect effect) const;
  /// Combines an effect's factors over all unlocked devices: 1.1 and 1.2 make 1.3, and none make 1.
  float GetPercentUpgradeEffectSummarized(UpgradeEffect effect) const;

  void OnCreated() override;

 private:
  std::vector<float> UpgradeValues(UpgradeEffect effect) const;

  std::vector<engine::Ref<Device>> devices_;
};

}  // namespace Cooking
