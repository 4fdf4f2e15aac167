/*
 * Keeps the list of a kitchen's devices, and answers questions about them and about the guests'
 * seats. The list is collected once, at creation, so a device added later isn't in it. InitDevices
 * then shows or hides each device by its unlocked state. The upgrade totals go through the list at
 * each call, so a newly unlocked device counts at once.
 */
#include "cooking/work_place.h"

#include <algorithm>
#include <numeric>

#include "cooking/work_controller.h"
#include "engine/navigation/floor.h"

namespace Cooking {

REGISTER_COMPONENT(WorkPlace)

bool WorkPlace::CustomerPlace::isFree() const {
  // `customer` may still refer to a guest who has given up the seat, so HasSeat() decides.
  return (!customer || !customer->HasSeat()) &&
         WorkController::Current().workData.prestigeLevel() >= fromPrestige;
}

void WorkPlace::OnCreated() {
  for (Device* device : Owner().GetAllInChildren<Device>(engine::Search::All))
    devices_.push_back(device);
}

// If devices share a key, the first in the list is returned.
Device* WorkPlace::Find(std::string_view key) const {
  for (Device* device : devices_)
    if (device->Key() == key) return device;
  return nullptr;
}

StorageDevice* WorkPlace::FindTable() const {
  // Stoves are storage devices too, so they have to be filtered out here.
  for (auto* device : GetDevicesOfType<StorageDevice>())
    if (!dynamic_cast<TimeDevice*>(device) && device->Unlocked()) return device;
  return nullptr;
}

void WorkPlace::InitDevices() {
  bool changed = false;
  for (Device* device : devices_) {
    const bool had = device->Owner().Active();
    device->Owner().SetActive(device->Unlocked());
    device->Init();
    changed |= had != device->Owner().Active();
  }
  // The floor is told once, after the loop, and only if a device has appeared or disappeared.
  if (auto* floor = Owner().GetInParents<engine::Floor>(); floor && changed) floor->Changed();
}

WorkPlace::CustomerPlace* WorkPlace::GetFreeCustomerPlace() {
  std::vector<CustomerPlace*> free;
  for (CustomerPlace& place : customerPlaces)
    if (place.isFree()) free.push_back(&place);
  return free.empty() ? nullptr : free[engine::Random::Range(0, static_cast<int>(free.size()))];
}

bool WorkPlace::AnySpotFree() const {
  return std::any_of(customerPlaces.begin(), customerPlaces.end(),
                     [](const CustomerPlace& place) { return place.isFree(); });
}

std::vector<float> WorkPlace::UpgradeValues(UpgradeEffect effect) const {
  std::vector<float> values;
  for (Device* device : devices_)
    if (device->HasEffect(effect) && device->Unlocked())
      values.push_back(device->GetUpgradeValue(effect));
  return values;
}

float WorkPlace::GetUpgradeEffectSummarized(UpgradeEffect effect) const {
  const auto values = UpgradeValues(effect);
  return std::accumulate(values.begin(), values.end(), 0.0f);
}

float WorkPlace::GetPercentUpgradeEffectSummarized(UpgradeEffect effect) const {
  float sum = 1;
  // Adds up the gains instead of multiplying the factors, and a factor below 1 lowers the result:
  // 1.5 and 0.8 give 1 + 0.5 - 0.2 = 1.3.
  for (float factor : UpgradeValues(effect)) sum += factor - 1;
  return sum;
}

}  // namespace Cooking
