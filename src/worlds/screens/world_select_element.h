#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "worlds/storage/world_data.h"

/// A card that shows a world as it was left, or a plus sign: the way to a new one.
class WorldSelectElement : public engine::Component {
 public:
  engine::Ref<engine::Image> mainImage, frame;  // the frame tells which card is chosen
  engine::Ref<engine::Object> plusImage;
  engine::Ref<engine::Object> lastPlayed;  // a mark, switched off in the view
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::Button> button;
  DESCRIBE(WorldSelectElement, engine::Component, mainImage, frame, plusImage, lastPlayed, nameText,
           button)
  REQUIRED(mainImage, frame, plusImage, lastPlayed, nameText, button)

  void Init(WorldDataPtr world);
  /// The picture of the world, perhaps none.
  void Show(std::shared_ptr<engine::Sprite> picture);
  void Select(bool highlight);
  /// None on the card for a new world.
  const WorldDataPtr& GetData() const { return data_; }

 private:
  WorldDataPtr data_;
};
