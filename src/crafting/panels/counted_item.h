#pragma once

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

/// A picture with a number: what the player has, or what something takes.
class CountedItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Object> questNotification;  // a quest asks for it
  DESCRIBE(CountedItem, engine::Component, image, text, questNotification)
  REQUIRED(image, text, questNotification)

  /// Bumps when it showed other words before.
  void Show(std::shared_ptr<engine::Sprite> sprite, const std::string& words, bool asked);
};
