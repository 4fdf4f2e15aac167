/*
 * Moves the game between the world and a kitchen scene by way of the state machine. Entering runs
 * as a routine that first leaves the world and then selects the key under which the kitchen's
 * progress is kept. Leaving unloads the scene of the current WorkController and then sets the next
 * state.
 */
#include "cooking/cooking_manager.h"

#include "cooking/cooking_module.h"
#include "cooking/screens/before_stage.h"
#include "cooking/work_controller.h"
#include "engine/core/scene.h"
#include "engine/store/store.h"
#include "screens/loading/loading_state.h"
#include "screens/title/title_state.h"
#include "worlds/storage/saved_world_manager.h"

namespace Cooking {

REGISTER_COMPONENT(CookingManager)

using Common::Managers::StateMachineManager;

void CookingManager::OnStart() {
  if (!Settings().IsCookingOnStart()) return;
  if (auto* title = engine::FindFirst<States::TitleState>())
    title->customOnStartAction = [this] {
      Get<StateMachineManager>().SetState<States::LoadLevelState>(LoadKitchen(defaultSceneName));
    };
}

States::StartParameterPtr CookingManager::LoadKitchen(const std::string& scene) {
  return std::make_shared<States::LoadLevelDefaultStartParameter>(
      scene, engine::Type::Of<States::CookingBeforeStageState>());
}

void CookingManager::AssingKitchenKey(const std::string& key) {
  // Example: if "a" is the first key ever passed, it is stored and mapped to MenuKey, now and on
  // later visits. A later "b" is used as it is.
  constexpr const char* First = "first.kitchen";
  if (engine::Store::GetText(First).empty()) engine::Store::Set(First, key);
  WorkData::currentKey = key == engine::Store::GetText(First) ? MenuKey : key;
}

void CookingManager::GoToCooking(const std::string& key, const std::string& sceneToLoad) {
  // A call made while the routine still runs is dropped, so the world isn't left twice.
  if (!going_.Running()) going_ = StartRoutine(Go(key, sceneToLoad));
}

// Waits for the next frame before it unloads the world, because the caller is an object of that
// world.
engine::Routine CookingManager::Go(std::string key, std::string scene) {
  co_await engine::NextFrame();
  // The key changes only if LeaveWorldFor() returns true; otherwise the previous one stays
  // current.
  if (Get<SavedWorldManager>().LeaveWorldFor(engine::Type::Of<States::LoadLevelState>(),
                                             LoadKitchen(scene)))
    AssingKitchenKey(key);
}

void CookingManager::LeaveKitchen() {
  engine::Scenes::Unload(WorkController::Current().Owner().GetScene().Name());
  auto& screens = Get<StateMachineManager>();
  if (Settings().IsCookingOnStart())
    screens.SetState<States::TitleState>();
  else
    screens.SetState<States::LoadLevelState>();
}

}  // namespace Cooking
