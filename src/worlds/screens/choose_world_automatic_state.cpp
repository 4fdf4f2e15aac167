#include <algorithm>

#include "framework/states/state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

/// The WorldsScreen of editions whose worlds follow each other. Instead of showing a list, it
/// enters the next world, or the first one after the last.
class ChooseWorldAutomaticState : public State, public WorldsScreen {
 public:
  DESCRIBE(ChooseWorldAutomaticState, State)

  void StartState(const StartParameterPtr&) override {
    using Common::Managers::Manager;
    auto& worlds = Manager::Get<SavedWorldManager>();
    auto sorted = worlds.worlds();
    std::ranges::sort(sorted, {}, &WorldData::uniqueId);
    const auto current =
        std::ranges::find(sorted, worlds.GetCurrentWorld().uniqueId, &WorldData::uniqueId);
    const auto next = current + 1 == sorted.end() ? sorted.begin() : current + 1;
    // This screen has nothing to show, so it closes at once.
    Manager::Get<Common::Managers::StateMachineManager>().PopState();
    worlds.ChangeWorld((*next)->uniqueId, true);
  }
  void UpdateState() override {}
  void FreezeState() override {}
  void UnfreezeState() override {}
  void FinishState() override {}
};
REGISTER_COMPONENT(ChooseWorldAutomaticState)

}  // namespace States
