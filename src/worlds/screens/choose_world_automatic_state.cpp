#include <algorithm>

#include "framework/states/state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"

namespace States {

/// In place of the list, in a game whose worlds follow each other: whatever leads to other worlds
/// leads on to the next one, and from the last back to the first.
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
    Manager::Get<Common::Managers::StateMachineManager>().PopState();  // nothing is to be seen here
    worlds.ChangeWorld((*next)->uniqueId, true);
  }
  void UpdateState() override {}
  void FreezeState() override {}
  void UnfreezeState() override {}
  void FinishState() override {}
};
REGISTER_COMPONENT(ChooseWorldAutomaticState)

}  // namespace States
