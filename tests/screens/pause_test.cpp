// The menu over the stopped game, in the whole game.
#include "screens/pause/pause_state.h"

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/store/store.h"
#include "player/progress/sun_controller.h"
#include "screens/pause/settings_fragment.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using TimeOfDay = GlobalSettings::TimeOfDay;

struct PauseMenu : EngineTest {
  PauseMenu() {
    Start();
    Open();
  }
  void Open() {
    auto parameter = std::make_shared<States::PauseStateStartParameter>();
    parameter->allowTimeChange = true;
    parameter->categoryToOpen = Menu().connector() ? 0 : Place("Settings");
    Manager::Get<StateMachineManager>().PushState<States::PauseState>(parameter);
    Pass(0.1);
  }
  void Close() {
    Menu().OnReturn();
    Pass(0.1);
  }
  static States::PauseState& Menu() {
    return Manager::Get<StateMachineManager>().GetStateInstance<States::PauseState>();
  }
};
}  // namespace
