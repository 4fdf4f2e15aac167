/*
 * Makes a click on the notification's button open the menu at categoryToOpen, but only during
 * play. Without a button, the notification just shows its message.
 */
#include "player/progress/level_up_notification.h"

#include "engine/canvas/button.h"
#include "screens/play/play.h"

REGISTER_COMPONENT(LevelUpNotification)

void LevelUpNotification::OnCreated() {
  auto* button = Owner().GetInChildren<engine::Button>(engine::Search::All);
  if (!button) return;
  button->clicked.Add(*this, [this] {
    if (States::IsPlaying()) States::OpenMenu(categoryToOpen);
  });
}
