#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/storage/world_data.h"

/// A card in the list of worlds: a world's thumbnail and name, or a plus sign that creates a new
/// world.
class WorldSelectElement : public engine::Component {
 public:
  /// The world's thumbnail, and the card's frame, whose colour shows whether the card is selected.
  engine::Ref<engine::Image> mainImage, frame;
  engine::Ref<engine::Object> plusImage;
  engine::Ref<engine::Object> lastPlayed;  // the badge "Last played"; inactive in the view
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::Button> button;
  DESCRIBE(WorldSelectElement, engine::Component, mainImage, frame, plusImage, lastPlayed, nameText,
           button)
  REQUIRED(mainImage, frame, plusImage, lastPlayed, nameText, button)

  void Init(WorldDataPtr world);
  /// Sets the world's thumbnail on the card. Null shows a placeholder picture.
  void Show(std::shared_ptr<engine::Sprite> picture);
  void Select(bool highlight);
  /// Returns the card's world; null on the card with the plus sign.
  const WorldDataPtr& GetData() const { return data_; }

 private:
  WorldDataPtr data_;
};
