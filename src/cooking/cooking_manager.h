// Switches between the world and a kitchen's scene.
#pragma once

#include <string>

#include "framework/states/state.h"

namespace Cooking {

class CookingManager : public Common::Managers::Manager {
 public:
  std::string defaultSceneName = "Cooking";
  DESCRIBE(CookingManager, Manager, defaultSceneName)

  /// Saves and unloads the world in the next frame, and loads the kitchen's scene. Each key has its
  /// own stored progress, except that the first kitchen ever entered shares the menu kitchen's.
  void GoToCooking(const std::string& key, const std::string& sceneToLoad);
  void GoToCooking(const std::string& key = MenuKey) { GoToCooking(key, defaultSceneName); }
  /// Unloads the kitchen and returns to the world, or to the title if the game starts in the
  /// kitchen.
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
