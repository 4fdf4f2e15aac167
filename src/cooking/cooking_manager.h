// The ways into a kitchen and out of it.
#pragma once

#include <string>

#include "framework/states/state.h"

namespace Cooking {

class CookingManager : public Common::Managers::Manager {
 public:
  std::string defaultSceneName = "Cooking";
  DESCRIBE(CookingManager, Manager, defaultSceneName)

  /// Leaves the world for a kitchen, as soon as this frame is over. Each key has a progress of its
  /// own; that of the first kitchen ever entered is shared with the menu's.
  void GoToCooking(const std::string& key, const std::string& sceneToLoad);
  void GoToCooking(const std::string& key = MenuKey) { GoToCooking(key, defaultSceneName); }
  /// Back to where the player came from.
  void LeaveKitchen();

  void Init() override {}
  void OnStart() override;

 private:
  static constexpr const char* MenuKey = "modes.kitchen";
  static void AssingKitchenKey(const std::string& key);
  engine::Routine Go(std::string key, std::string scene);
  static States::StartParameterPtr LoadKitchen(const std::string& scene);

  engine::RunningRoutine going_;
};

}  // namespace Cooking
