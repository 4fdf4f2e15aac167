#include "cutscenes/cut_scenes_state.h"

#include "common/scene/any_press.h"
#include "cutscenes/cut_scenes_manager.h"
#include "engine/core/clock.h"

namespace States {

REGISTER_COMPONENT(CutScenesStateConnector)
REGISTER_COMPONENT(CutScenesState)

using Common::Managers::Manager;

namespace {
/// A press within this time after the start doesn't end the cut-scene, because the player may have
/// meant it for the game.
constexpr double IgnoreSeconds = 0.5;
}  // namespace

void CutScenesState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  started_ = engine::Clock::SinceStart();
  if (auto* scene = dynamic_cast<CutScenesStateParameter*>(parameter.get());
      scene && scene->onInitEnded)
    scene->onInitEnded();
}

void CutScenesState::UpdateState() {
  auto& scenes = Manager::Get<CutScenesManager>();
  if (!scenes.IsPlaying())
    Manager::Get<Common::Managers::StateMachineManager>().PopState();
  else if (engine::Clock::SinceStart() > started_ + IgnoreSeconds && AnyPress::Now())
    scenes.End();
}

void CutScenesState::FinishState() {
  PellmorScreen::FinishState();
  Manager::Get<CutScenesManager>().Closed();
}

}  // namespace States
