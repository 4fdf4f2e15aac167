#pragma once

#include "engine/canvas/button.h"
#include "framework/states/fragment.h"

namespace States {

/// The panel with the ways to another place or another world. It offers those that the game has.
class ModesFragment : public Fragment {
 public:
  engine::Ref<engine::Button> resetWorldButton, changeWorldButton, resetPosition;
  DESCRIBE(ModesFragment, Fragment, resetWorldButton, changeWorldButton, resetPosition)
  REQUIRED(resetWorldButton, changeWorldButton, resetPosition)

  void OnCreated() override;

 private:
  /// Brings the player back to where the world begins.
  void OnResetPlayerPosition();
};

}  // namespace States
