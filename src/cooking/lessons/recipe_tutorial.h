#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/layout.h"
#include "engine/core/template.h"
#include "framework/config/translate_text.h"

/// A panel that shows a recipe as pictures ("dough + oven = pizza"), with a line of text.
class RecipeTutorial : public engine::Component {
 public:
  engine::Ref<engine::Object> parent;  // the row that holds the pictures and the "+" and "=" signs
  /// The template of one picture in the recipe's row; it has an Image.
  std::shared_ptr<engine::Template> device;
  std::shared_ptr<engine::Template> additionSign, resultSign;
  engine::Ref<TranslateText> words;
  engine::Ref<engine::Image> order;  // shows the ordered dish; only SetOrder needs it
  DESCRIBE(RecipeTutorial, engine::Component, parent, device, additionSign, resultSign, words,
           order)
  REQUIRED(parent, device, additionSign, resultSign, words)

  void AddItem(std::shared_ptr<engine::Sprite> sprite);
  void AddResult(std::shared_ptr<engine::Sprite> sprite);
  void SetText(const std::string& text);
  void SetOrder(std::shared_ptr<engine::Sprite> dish);

 private:
  void AddCell(std::shared_ptr<engine::Sprite> sprite, const engine::Template& sign);
};
