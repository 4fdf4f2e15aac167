#pragma once

#include "screens/popups/top_notification.h"

/// Tells that the player rose a level. A click on it opens the pause menu.
class LevelUpNotification : public TopNotification {
 public:
  std::string categoryToOpen;  // panel of the pause menu
  DESCRIBE(LevelUpNotification, TopNotification, categoryToOpen)

  void OnCreated() override;

 protected:
  void SetElement(const ShowInformation&) override {}  // its words are in the template
};
