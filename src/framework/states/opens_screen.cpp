/*
 * Looks up a screen by its name when the component starts, and from then on has each click ask the
 * state machine to push it.
 */
#include "engine/canvas/button.h"
#include "engine/core/log.h"
#include "framework/states/state.h"

namespace States {

/// Makes the button on its object open a screen:  <OpensScreen screen="States.DressupState"/>
class OpensScreen : public engine::Component {
 public:
  std::string screen;
  DESCRIBE(OpensScreen, engine::Component, screen)
  REQUIRED(screen)

  void OnStart() override {
    const engine::Type* type = engine::Type::Find(screen);
    // With an unknown name, the button gets no click handler from here.
    if (!type) return engine::Log::Error("There is no screen ", screen);
    Owner().Get<engine::Button>()->clicked.Add(*this, [type] {
      using namespace Common::Managers;
      Manager::Get<StateMachineManager>().PushState(*type);
    });
  }
};
REGISTER_COMPONENT(OpensScreen)

}  // namespace States
