/*
 * Adds an icon to top notifications: Tell packs text, duration and icon into one message for Show,
 * and SetElement takes the icon out again.
 */
#include "screens/popups/picture_notification.h"

REGISTER_COMPONENT(PictureNotification)

void PictureNotification::Tell(std::string text, std::shared_ptr<engine::Sprite> icon,
                               float seconds, bool setOnTop) {
  auto message = std::make_shared<PictureInformation>();
  message->information = std::move(text);
  message->timeToHide = seconds;
  message->setOnTop = setOnTop;
  message->icon = std::move(icon);
  Show(std::move(message));
}

void PictureNotification::SetElement(const ShowInformation& information) {
  TopNotification::SetElement(information);
  // Information of another type fails the cast, and the image then keeps its previous sprite.
  if (const auto* message = dynamic_cast<const PictureInformation*>(&information))
    image->sprite = message->icon;
}
