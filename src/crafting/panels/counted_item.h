#pragma once

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

/// An icon with a count, for an item that the player owns or that a recipe needs.
class CountedItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Object> questNotification;  // the badge shown when a quest asks for the item
  DESCRIBE(CountedItem, engine::Component, image, text, questNotification)
  REQUIRED(image, text, questNotification)

  /// Shows the icon and its count, with a bump animation if the same icon's count changed.
  /// `hasQuest` shows the quest badge.
  void Show(std::shared_ptr<engine::Sprite> sprite, const std::string& count, bool hasQuest);
};
