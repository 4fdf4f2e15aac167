// Entries of the lists of quests and of what they ask for.
#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "framework/config/translate_text.h"

/// An entry with a picture and a few words.
class QuestUIElement : public engine::Component {
 public:
  /// The words' key begins with it.
  static constexpr const char* TRANSLATION_KEY = "item.quest.name";
  engine::Ref<TranslateText> description;
  engine::Ref<engine::Image> image;
  DESCRIBE(QuestUIElement, engine::Component, description, image)
  REQUIRED(description, image)

  /// Shows the text of the key that ends with `text`, and the picture if there is one.
  virtual void FillWithInfo(const std::string& text, std::shared_ptr<engine::Sprite> picture);
};

/// An entry for what somebody wishes for.
class QuestDescriptionElement : public QuestUIElement {
 public:
  engine::Ref<engine::Image> speaker;
  DESCRIBE(QuestDescriptionElement, QuestUIElement, speaker)
  REQUIRED(speaker)
};

/// An entry for a number of things.
class QuestItemElement : public QuestUIElement {
 public:
  engine::Ref<engine::Text> count;
  engine::Ref<engine::Button> devButtonPlus, devButtonMinus;  // developers take and put away one
  DESCRIBE(QuestItemElement, QuestUIElement, count, devButtonPlus, devButtonMinus)
  REQUIRED(count)

  void OnStart() override;

  int itemId = 0;
  void SetText(const std::string& newText) { count->text = "x" + newText; }

 private:
  void Add(int more);
};
