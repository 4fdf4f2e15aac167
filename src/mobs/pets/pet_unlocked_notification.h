#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "screens/popups/top_notification.h"

class HumanMob;

/// Tells of a kind of pet that the player can choose from now on. A click on it opens their list.
class PetUnlockedNotification : public TopNotification {
 public:
  struct PetUnlockedInformation : ShowInformation {
    std::shared_ptr<engine::Sprite> icon;
  };
  engine::Ref<engine::Button> button;
  engine::Ref<engine::Image> image;
  DESCRIBE(PetUnlockedNotification, TopNotification, button, image)
  REQUIRED(button, image)

  static void Show(const std::string& kind);
  /// Somebody is the player's friend now.
  static void ShowFriend(const HumanMob& person);

  void OnCreated() override;

 protected:
  void SetElement(const ShowInformation& information) override;

 private:
  static void Tell(std::string words, std::shared_ptr<engine::Sprite> icon);
};
