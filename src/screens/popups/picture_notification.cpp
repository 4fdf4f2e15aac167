#include "screens/popups/picture_notification.h"

REGISTER_COMPONENT(PictureNotification)

void PictureNotification::Tell(std::string words, std::shared_ptr<engine::Sprite> icon,
                               float seconds, bool setOnTop) {
  auto news = std::make_shared<PictureInformation>();
  news->information = std::move(words);
  news->timeToHide = seconds;
  news->setOnTop = setOnTop;
  news->icon = std::move(icon);
  Show(std::move(news));
}

void PictureNotification::SetElement(const ShowInformation& information) {
  TopNotification::SetElement(information);
  if (const auto* news = dynamic_cast<const PictureInformation*>(&information))
    image->sprite = news->icon;
}
