#include "engine/canvas/button.h"
#include "player/dressup/dressup_state.h"

namespace {
/// The button beside it leads to the wardrobe.
class OpenWardrobe : public engine::Component {
 public:
  DESCRIBE(OpenWardrobe, engine::Component)
  void OnStart() override {
    Owner().Get<engine::Button>()->clicked.Add(*this, [] {
      using namespace Common::Managers;
      Manager::Get<StateMachineManager>().PushState<States::DressupState>();
    });
  }
};
REGISTER_COMPONENT(OpenWardrobe)
}  // namespace
