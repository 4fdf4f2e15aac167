#pragma once

#include "play/gameplay_state.h"

namespace States {

/// The play screen of a game with nights of monsters. Its read-outs are in read_outs.cpp.
class SurvivalGameplayState : public GameplayState {
 public:
  DESCRIBE(SurvivalGameplayState, GameplayState)

  /// It is on top, and the land is to be seen.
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
