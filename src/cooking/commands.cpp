// The test-script commands for kitchens.
#include "cooking/work_controller.h"
#include "engine/walkthrough/command.h"

namespace Cooking {
namespace {

/// Finds something that the cook can use now: a guest if the name is "guest", else a part of the
/// device with this name. If no part of the device can be used, returns its first part.
ITapObject* FindTarget(const std::string& name) {
  auto& kitchen = WorkController::Current();
  engine::Object* top = &kitchen.Owner();
  if (name != "guest") {
    // An unknown device name ends the search with null, which the "cook" command reports as "in
    // vain".
    Device* device = kitchen.workPlace->Find(name);
    if (!device) return nullptr;
    // Searching below the device instead of the whole kitchen limits the result to its own parts.
    top = &device->Owner();
  }
  const auto found = top->GetAllInChildren<ITapObject>();
  for (auto* object : found) {
    const bool isGuest = dynamic_cast<Customer*>(object);
    // Both sides must agree: the search for "guest" starts at the kitchen and skips whatever isn't
    // a Customer, while a device search skips customers. The first match in the order of `found`
    // wins.
    if (isGuest == (name == "guest") && object->CanTap(*kitchen.worker)) return object;
  }
  // A guest who can't be served now gives null, but a device still yields its first part, so that
  // the tap is tried and Worker::Tap decides the outcome.
  return found.empty() || name == "guest" ? nullptr : found.front();
}

const engine::Command day("kitchen-day", "starts a day in the kitchen", [](const engine::Words&) {
  // The wave has to be generated before it is started.
  WorkController::Current().GenerateWave();
  WorkController::Current().StartWave();
  return "";
});

const engine::Command tap("cook",
                          "DEVICE or \"guest\": sends the cook there, such as: cook pizza.oven",
                          [](const engine::Words& words) -> std::string {
                            ITapObject* target = FindTarget(words[0]);
                            // The null check comes first, so Tap is called only with a target. An
                            // empty answer means that the tap was accepted.
                            return target && WorkController::Current().worker->Tap(*target)
                                       ? ""
                                       : "in vain";
                          });

const engine::Command rich("kitchen-gold", "gives the kitchen a level and 1000 coins",
                           [](const engine::Words&) {
                             WorkController::Current().AddGoldAndPrestige();
                             return "";
                           });

const engine::Command upgrade("kitchen-upgrade",
                              "LEVEL: sets the upgrade level of all kitchen devices",
                              [](const engine::Words& words) {
                                auto& kitchen = WorkController::Current();
                                // Levels are stored under the key of the device, and a fraction in
                                // the argument is cut off: 2.7 sets level 2.
                                for (Device* device : kitchen.workPlace->devices())
                                  kitchen.workData.SetUpgradeLevel(
                                      device->Key(), static_cast<int>(words.Number(0)));
                                // InitDevices runs once, after the levels of all devices are
                                // stored, rather than inside the loop.
                                kitchen.workPlace->InitDevices();
                                return "";
                              });

const engine::Command buy("kitchen-buy", "unlocks all kitchen devices for free",
                          [](const engine::Words&) {
                            auto& workPlace = *WorkController::Current().workPlace;
                            // Unlock is called on the devices directly, and no coins are taken
                            // here. As with upgrades, InitDevices follows when the loop is done.
                            for (Device* device : workPlace.devices()) device->Unlock();
                            workPlace.InitDevices();
                            return "";
                          });

}  // namespace
}  // namespace Cooking
