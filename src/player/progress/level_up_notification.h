#pragma once

#include "screens/popups/top_notification.h"

/// The notification of a new level. A click on it opens the pause menu.
class LevelUpNotification : public TopNotification {
 public:
  std::string categoryToOpen;  // the pause menu's panel that a click opens
  DESCRIBE(LevelUpNotification, TopNotification, categoryToOpen)

  void OnCreated() override;

 protected:
  void SetElement(const ShowInformation&) override {}  // the text is fixed in the template
};
