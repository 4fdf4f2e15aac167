// A picture or a plain colour.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

/// <Image sprite="widgets/heart"/>, or <Image color="#FFC933" rounding="24" shadow="10"/>. A sprite
/// with a border is stretched between its edges.
class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;  // null: the area is filled with the colour
  bool keepShape = false;          // fits the sprite into the area with its own proportions
  bool tiled = false;
  float borderScale = 1;  // scales the sprite's nine-slice border

  float fillAmount = 1;  // the part that is shown, 0..1
  PictureFill::Way fillWay = PictureFill::Way::Horizontal;
  bool fillReversed = false;  // from the right, from the top, or counter-clockwise
  float fillStart = 0;        // radial: degrees clockwise from the top

  // These apply only without a sprite.
  float rounding = 0;  // radius of the corners
  float shadow = 0;    // softness of a shadow below it
  DESCRIBE(Image, Graphic, sprite, keepShape, tiled, borderScale, fillAmount, fillWay, fillReversed,
           fillStart, rounding, shadow)

  Image() { touchable = true; }
  SizeWish Wish(const Node& node, int axis) override;

 protected:
  void Redraw(Drawing& look, vec2 size) override;
  bool Changed(vec2 size, float pixelsAUnit) override;

 private:
  struct Look {
    std::shared_ptr<Sprite> sprite;
    bool keepShape = false, tiled = false;
    float borderScale = 0, rounding = 0, shadow = 0;
    PictureFill fill;
    bool operator==(const Look&) const = default;
  } drawn_;
};

}  // namespace engine
