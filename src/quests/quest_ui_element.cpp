#include "quests/quest_ui_element.h"

REGISTER_COMPONENT(QuestUIElement)
REGISTER_COMPONENT(QuestDescriptionElement)
REGISTER_COMPONENT(QuestItemElement)

void QuestUIElement::FillWithInfo(const std::string& text,
                                  std::shared_ptr<engine::Sprite> picture) {
  description->translationKey = std::string(TRANSLATION_KEY) + "." + text;
  description->ForceRefresh();
  if (picture) image->sprite = std::move(picture);
}
