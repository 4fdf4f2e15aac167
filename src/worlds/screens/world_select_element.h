#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/storage/world_data.h"

/// A card in the list of worlds: a world's thumbnail and name, or a plus sign that creates a new
/// world.
class WorldSelectElement : public engine::Component {
 public:
  engine::Ref<engine::Image> mainImage, frame;  // the frame's colour marks the selection
  engine::Ref<engine::Object> plusImage;
  engine::Ref<engine::Object> lastPlayed;  // the badge "Last played"; inactive in the view
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::Button> button;
  DESCRIBE(WorldSelectElement, engine::Component, mainImage, frame, plusImage, lastPlayed, nameText,
           button)
  REQUIRED(mainImage, frame, plusImage, lastPlayed, nameText, button)

  void Init(WorldDataPtr world);
  /// Sets the thumbnail. Null shows the placeholder.
  void Show(std::shared_ptr<engine::Sprite> picture);
  void Select(bool highlight);
  /// Returns the card's world; null on the card with the plus sign.
  const WorldDataPtr& GetData() const { return data_; }

 private:
  WorldDataPtr data_;
};
