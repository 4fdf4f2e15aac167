// What a walkthrough can ask about the screens.
#include "engine/walkthrough/command.h"
#include "framework/states/state.h"

namespace {
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

const engine::Command screen("screen",
                             "the one on top, such as States.TitleState; none if there is none",
                             [](const engine::Words&) -> std::string {
                               if (!Manager::Contains<StateMachineManager>()) return "none";
                               auto* top = Manager::Get<StateMachineManager>().currentState();
                               return top ? top->GetType().fullName : "none";
                             });
}  // namespace
