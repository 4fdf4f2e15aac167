#pragma once

#include <functional>

#include "engine/animation/animator.h"
#include "interactive/interactive_object.h"
#include "minigames/fair/at_machine.h"
#include "minigames/fair/slots.h"

/// Spins the reels of a slot machine, stops them one after another, and pays out their result.
class SpinableMachineController : public engine::Component {
 public:
  enum class RotateAxis { X, Y, Z };

  /// The reels at rest. Each has its symbols evenly spaced around its axis, and shows the first one
  /// when it isn't rotated.
  std::vector<engine::Ref<engine::Object>> slotsReal;
  /// For each reel, the blurred model that takes its place while it spins.
  std::vector<engine::Ref<engine::Object>> slotsBlured;
  /// For each reel, an animator whose bool "Spin" is true while it spins.
  std::vector<engine::Ref<engine::Animator>> slotsAnimators;
  RotateAxis rotateAxis = RotateAxis::X;  // the local axis about which the reels turn
  RewardsConfig rewardsConfig;
  WinType winType = WinType::AlwaysMax;
  float animationDuratuion = 1;  // seconds for which all reels spin before they stop one by one
  DESCRIBE(SpinableMachineController, engine::Component, slotsReal, slotsBlured, slotsAnimators,
           rotateAxis, rewardsConfig, winType, animationDuratuion)
  REQUIRED(slotsReal, rewardsConfig)

  using OnSpinDone = std::function<void(const SpinResult&)>;
  /// Starts a spin, and calls back when all reels have stopped. Does nothing during a spin.
  void Spin(OnSpinDone onSpinDone);
  bool isSpinning() const { return isSpinning_; }
  SpinChances Chances() const { return ChancesOf(rewardsConfig, winType, int(slotsReal.size())); }
  /// Drops the resources that a spin has won, `multiplier` times. Returns the multiplier for the
  /// next spin: a raised one if the spin won a multiplier, and otherwise 1.
  int PayOut(const SpinResult& spin, int multiplier) const;

 private:
  engine::Routine Turn(SpinResult spin, OnSpinDone onSpinDone);
  void ShowSpinning(std::size_t reel, bool spinning);

  bool isSpinning_ = false;
};
DESCRIBE_ENUM_IN(SpinableMachineController, RotateAxis, X, Y, Z)

/// A slot machine in the world. The first use seats the player and states the chances; each further
/// use takes the entrance fee and spins.
class SpinableMachine : public InteractiveObject {
 public:
  engine::Ref<SpinableMachineController> machine;
  engine::Ref<engine::Object> playerPosition;  // where the seated player's eyes are
  DESCRIBE(SpinableMachine, InteractiveObject, machine, playerPosition)
  REQUIRED(machine, playerPosition)

  void OnFrame() override;
  void OnUse() override;
  /// Lets the player get up from the slot machine. A running spin still ends and pays.
  void Quit();

 private:
  void Init() override;
  void SitDown();
  void Spin();
  void OnSpinDone(const SpinResult& spin);

  AtMachine player_;
  bool seated_ = false;
  bool hasPaid_ = false;  // a fee was paid since sitting down; only the first needs confirming
  int multiplier_ = 1;    // multiplies the resources that the next spin wins
};
