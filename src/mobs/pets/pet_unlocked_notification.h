#pragma once

#include "engine/canvas/button.h"
#include "screens/popups/picture_notification.h"

class HumanMob;
class Pettable;

/// Tells of a kind of pet that the player can choose from now on. A click on it opens their list.
class PetUnlockedNotification : public PictureNotification {
 public:
  engine::Ref<engine::Button> button;
  DESCRIBE(PetUnlockedNotification, PictureNotification, button)
  REQUIRED(button)

  static void Show(const std::string& kind);
  /// Somebody is the player's friend now.
  static void ShowFriend(const HumanMob& person);
  /// Warns that the pet will soon go wild unless the player strokes it.
  static void ShowLonely(const Pettable& pet);
  static void ShowGoneWild(const Pettable& pet);

  void OnCreated() override;
};
