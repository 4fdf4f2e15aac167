#pragma once

#include "play/gameplay_state.h"

namespace States {

/// The play screen of the survival mode, in which the player can't fly. Its HUD elements are in
/// read_outs.cpp.
class SurvivalGameplayState : public GameplayState {
 public:
  DESCRIBE(SurvivalGameplayState, GameplayState)

  /// True while this screen is on top and the loading cover has gone.
  static bool IsSeen();

  bool hasSurvival() const override { return true; }
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void FinishState() override;
  void OnPause(const std::string& panel, std::uint16_t blockCaused) override;
  using GameplayState::OnPause;

 private:
  Hidden noFlying_;
};

}  // namespace States
