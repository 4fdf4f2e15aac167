// Test-script commands that tell which screen is open, and open one.
#include "engine/walkthrough/command.h"
#include "framework/states/state.h"

namespace {
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

const engine::Command screen("screen", "the screen on top, such as States.TitleState, or none",
                             [](const engine::Words&) -> std::string {
                               // Without a state machine, or with no screen open, the answer is
                               // "none" instead of an error.
                               if (!Manager::Contains<StateMachineManager>()) return "none";
                               auto* top = Manager::Get<StateMachineManager>().currentState();
                               return top ? top->GetType().fullName : "none";
                             });

const engine::Command open("open", "SCREEN, such as States.PauseState: opens the screen on top",
                           [](const engine::Words& words) {
                             const engine::Type* screen = engine::Type::Find(words[0]);
                             if (!screen) throw std::runtime_error("there is no " + words[0]);
                             // The push is only queued, so `screen` still names the old screen
                             // until the next GUI pass. A type that exists but isn't one of the
                             // game's screens passes here, and fails only when the request is
                             // carried out.
                             Manager::Get<StateMachineManager>().PushState(*screen);
                             return "";
                           });
}  // namespace
