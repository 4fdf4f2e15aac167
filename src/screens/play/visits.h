// Screens that open over the world without being asked: today's gift, a pack, a hint. They never
// get in the player's way, because the play screen chooses their moment. Such a screen stands below
// the StateMachineManager as all do, and only adds when it has something to say:
//
//   class HintState : public PellmorUIState<HintConnector>, public Visitor {
//    public:
//     bool WantsToOpen(Moment moment) override { return moment == Moment::Rest && NewHint(); }
//   };
#pragma once

#include "screens/play/hud_element.h"

namespace States {

/// A role of screens. Whoever stands first in the scene is asked first, and one is let in at a
/// time.
class Visitor {
 public:
  enum class Moment {
    Arrival,  // the player just came into a world
    Play,     // the same, and whatever was shown on his way in is over
    Rest      // the hands have lain still for a while, and nobody came for some minutes
  };
  virtual ~Visitor() = default;
  /// Yes opens the screen, without a parameter. Asked often while the player rests.
  virtual bool WantsToOpen(Moment moment) = 0;
};

/// Lets visitors in. Nobody comes while the world is still covered, something else is open, or the
/// controls are hidden.
class Visits : public HudElement {
 public:
  /// Claimed by who tells the player something meanwhile, without a screen.
  static Common::Claims unwelcome;
  // Real seconds
  float rest = 7;
  float between = 240;
  DESCRIBE(Visits, HudElement, rest, between)

  void OnEnabled() override;
  /// Whom another screen met on his way in isn't met by the next one.
  void OnDisabled() override { arrived_ = true; }
  void OnGui() override;

 private:
  bool LetIn(Visitor::Moment moment);

  bool arrived_ = false, plays_ = false;
  double movedAt_ = 0, nextAt_ = 0;  // real time
};

}  // namespace States
