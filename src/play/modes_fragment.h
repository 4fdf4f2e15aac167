#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "framework/states/fragment.h"

namespace States {

/// The panel with the ways to another place or another world. It offers those that the game has.
class ModesFragment : public Fragment {
 public:
  engine::Ref<engine::Button> resetWorldButton, changeWorldButton, resetPosition;
  engine::Ref<engine::Image> worldPicture;  // of the loaded world, as soon as there is one
  DESCRIBE(ModesFragment, Fragment, resetWorldButton, changeWorldButton, resetPosition,
           worldPicture)
  REQUIRED(resetWorldButton, changeWorldButton, resetPosition)

  void OnCreated() override;

 private:
  void ShowWorld();
  /// Brings the player back to where the world begins.
  void OnResetPlayerPosition();
};

}  // namespace States
