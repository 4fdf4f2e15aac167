/*
 * Extends the top notification with a picture by deriving from its message type, so that the icon
 * travels with the text.
 */
#pragma once

#include "engine/canvas/image.h"
#include "screens/popups/top_notification.h"

/// A notification with an icon beside its text.
class PictureNotification : public TopNotification {
 public:
  struct PictureInformation : ShowInformation {
    // Shared ownership keeps the sprite alive for as long as the message exists.
    std::shared_ptr<engine::Sprite> icon;
  };
  engine::Ref<engine::Image> image;
  DESCRIBE(PictureNotification, TopNotification, image)
  REQUIRED(image)

  void Tell(std::string text, std::shared_ptr<engine::Sprite> icon, float seconds = 2.5f,
            bool setOnTop = false);

 protected:
  void SetElement(const ShowInformation& information) override;
};
