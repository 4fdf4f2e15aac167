// The rows of the adventure menu's lists: quests, and items in the inventory.
#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "framework/config/translate_text.h"

/// A list row with a picture and a translated label.
class QuestUIElement : public engine::Component {
 public:
  /// The prefix of the label's translation key.
  static constexpr const char* TRANSLATION_KEY = "item.quest.name";
  engine::Ref<TranslateText> description;
  engine::Ref<engine::Image> image;
  DESCRIBE(QuestUIElement, engine::Component, description, image)
  REQUIRED(description, image)

  /// Sets the row's picture, and its label's translation key to TRANSLATION_KEY + "." + `text`. A
  /// null picture keeps the old one.
  virtual void FillWithInfo(const std::string& text, std::shared_ptr<engine::Sprite> picture);
};

/// A row for an adventure quest, with a portrait of its giver.
class QuestDescriptionElement : public QuestUIElement {
 public:
  engine::Ref<engine::Image> speaker;
  DESCRIBE(QuestDescriptionElement, QuestUIElement, speaker)
  REQUIRED(speaker)
};

/// A row for a resource and how many of it the player has.
class QuestItemElement : public QuestUIElement {
 public:
  engine::Ref<engine::Text> count;
  /// Buttons that add or remove one of the item, shown in developer mode only.
  engine::Ref<engine::Button> devButtonPlus, devButtonMinus;
  DESCRIBE(QuestItemElement, QuestUIElement, count, devButtonPlus, devButtonMinus)
  REQUIRED(count)

  void OnStart() override;

  int itemId = 0;
  void SetText(const std::string& newText) { count->text = "x" + newText; }

 private:
  void Add(int amount);
};
