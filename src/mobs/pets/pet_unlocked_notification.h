#pragma once

#include "engine/canvas/button.h"
#include "screens/popups/picture_notification.h"

class HumanMob;
class Pettable;

/// The notice for news about pets and friends. A click on it opens the list of pets.
class PetUnlockedNotification : public PictureNotification {
 public:
  engine::Ref<engine::Button> button;
  DESCRIBE(PetUnlockedNotification, PictureNotification, button)
  REQUIRED(button)

  static void Show(const std::string& kind);
  /// Shows a notification that `person` has become the player's friend.
  static void ShowFriend(const HumanMob& person);
  /// Tells that an animal that can't follow the player, such as a fish, is tame now.
  static void ShowTame(const Pettable& pet);
  /// Warns that the pet will soon go wild unless the player strokes it.
  static void ShowLonely(const Pettable& pet);
  static void ShowGoneWild(const Pettable& pet);

  void OnCreated() override;
};
