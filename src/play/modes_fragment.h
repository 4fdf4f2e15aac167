#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "framework/states/fragment.h"

namespace States {

/// The pause menu's "World" panel: change the world, reset it, or go back to the start. It shows
/// only the buttons that this edition supports.
class ModesFragment : public Fragment {
 public:
  engine::Ref<engine::Button> resetWorldButton, changeWorldButton, resetPosition;
  engine::Ref<engine::Image> worldPicture;  // the loaded world's thumbnail; hidden until one exists
  DESCRIBE(ModesFragment, Fragment, resetWorldButton, changeWorldButton, resetPosition,
           worldPicture)
  REQUIRED(resetWorldButton, changeWorldButton, resetPosition)

  void OnCreated() override;

 private:
  void ShowWorld();
  /// Takes the player off any seat, mount or vehicle, closes the menu, and moves the player to the
  /// world's spawn point. A driven vehicle returns to the inventory.
  void OnResetPlayerPosition();
};

}  // namespace States
