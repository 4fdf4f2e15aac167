// Screens that open by themselves: today's gift, a pack, a hint. The play screen chooses the
// moment, so that they never interrupt the player. Such a screen is an ordinary child of the
// StateMachineManager that also derives from Visitor:
//
//   class HintState : public PellmorUIState<HintConnector>, public Visitor {
//    public:
//     bool WantsToOpen(Moment moment) override { return moment == Moment::Rest && NewHint(); }
//   };
#pragma once

#include "screens/play/hud_element.h"

namespace States {

/// Interface of a screen that opens by itself. Visitors are asked in scene order, and only one
/// opens at a time.
class Visitor {
 public:
  enum class Moment {
    Arrival,  // the player has just entered a world
    Play,     // the screens shown on arrival are closed, and play begins
    Rest      // the player does nothing for a while, and no visitor came for some minutes
  };
  virtual ~Visitor() = default;
  /// Return true to have this screen opened now, without a start parameter. Called at most once
  /// each for the moments Arrival and Play, and about once a second for Rest.
  virtual bool WantsToOpen(Moment moment) = 0;
};

/// Asks the screens that open by themselves (Visitor) whether they want to, and opens them. None
/// opens while the world is loading, another screen is open, or the HUD is hidden.
class Visits : public HudElement {
 public:
  /// Claim this to keep every Visitor screen from opening by itself, for example during a hint.
  static Common::Claims unwelcome;
  /// Claim this while the player isn't resting though he presses nothing, for example on a ride.
  static Common::Claims busy;
  /// Real seconds without input after which the player counts as resting.
  float rest = 7;
  /// Real seconds after the last dug block, cured patient or other action for which the player
  /// still counts as busy.
  float task = 60;
  /// The least time in real seconds after a Visitor screen until another may open at a Rest moment.
  float between = 240;
  DESCRIBE(Visits, HudElement, rest, task, between)

  void OnEnabled() override;
  /// Skips Moment::Arrival if another screen has already opened as the player entered the world.
  void OnDisabled() override { arrivalDone_ = true; }
  void OnGui() override;

 private:
  bool OpenFirstVisitor(Visitor::Moment moment);
  bool IsInTheMiddleOfSomething() const;

  bool arrivalDone_ = false, playMomentDone_ = false;
  double lastInputTime_ = 0, nextVisitTime_ = 0;  // real seconds since start-up
};

}  // namespace States
