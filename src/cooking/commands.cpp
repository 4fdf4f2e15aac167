// A kitchen in walkthroughs.
#include "cooking/work_controller.h"
#include "engine/walkthrough/command.h"

namespace Cooking {
namespace {

/// The first that could be used now, else the first.
ITapObject* FindTarget(const std::string& name) {
  auto& kitchen = WorkController::Current();
  engine::Object* top = &kitchen.Owner();
  if (name != "guest") {
    Device* device = kitchen.workPlace->Find(name);
    if (!device) return nullptr;
    top = &device->Owner();
  }
  const auto found = top->GetAllInChildren<ITapObject>();
  for (auto* one : found) {
    const bool isGuest = dynamic_cast<Customer*>(one);
    if (isGuest == (name == "guest") && one->CanTap(*kitchen.worker)) return one;
  }
  return found.empty() || name == "guest" ? nullptr : found.front();
}

const engine::Command day("kitchen-day", "begins a day in the kitchen", [](const engine::Words&) {
  WorkController::Current().GenerateWave();
  WorkController::Current().StartWave();
  return "";
});

const engine::Command tap("cook",
                          "DEVICE or \"guest\": taps it for the cook, such as cook pizza.oven",
                          [](const engine::Words& words) -> std::string {
                            ITapObject* target = FindTarget(words[0]);
                            return target && WorkController::Current().worker->Tap(*target)
                                       ? ""
                                       : "in vain";
                          });

const engine::Command rich("kitchen-gold", "a level and 1000 coins for the kitchen",
                           [](const engine::Words&) {
                             WorkController::Current().AddGoldAndPrestige();
                             return "";
                           });

const engine::Command upgrade("kitchen-upgrade", "LEVEL: that of all devices of the kitchen",
                              [](const engine::Words& words) {
                                auto& kitchen = WorkController::Current();
                                for (Device* device : kitchen.workPlace->devices())
                                  kitchen.workData.SetUpgradeLevel(
                                      device->Key(), static_cast<int>(words.Number(0)));
                                kitchen.workPlace->InitDevices();
                                return "";
                              });

const engine::Command buy("kitchen-buy", "all devices for the kitchen, for nothing",
                          [](const engine::Words&) {
                            auto& workPlace = *WorkController::Current().workPlace;
                            for (Device* device : workPlace.devices()) device->Unlock();
                            workPlace.InitDevices();
                            return "";
                          });

}  // namespace
}  // namespace Cooking
