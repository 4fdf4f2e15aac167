// A picture or a plain colour.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

/// Shows a sprite, <Image sprite="widgets/heart"/>, or a plain rectangle, <Image color="#FFC933"
/// rounding="24" shadow="10"/>. A sprite with a border is drawn as a nine-slice.
class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;  // null: the area is filled with the colour
  bool keepShape = false;          // fits the sprite into the area with its own proportions
  bool cropped = false;  // keeps the proportions, too, but fills the area and cuts off the rest
  bool tiled = false;
  float borderScale = 1;  // scales the sprite's nine-slice border

  float fillAmount = 1;  // the fraction of the image that is shown, 0..1, as in a progress bar
  PictureFill::Method fillWay = PictureFill::Method::Horizontal;
  bool fillReversed = false;  // fills from the right, from the top, or counter-clockwise
  float fillStart = 0;        // where a radial fill begins, in degrees clockwise from the top

  // Rounding and shadow apply only without a sprite, and while `fillAmount` is 1.
  float rounding = 0;  // the corner radius of a plain rectangle, in canvas units
  float shadow = 0;    // the blur of a plain rectangle's drop shadow, in canvas units; 0 for none
  DESCRIBE(Image, Graphic, sprite, keepShape, cropped, tiled, borderScale, fillAmount, fillWay,
           fillReversed, fillStart, rounding, shadow)

  Image() { touchable = true; }
  SizeRequest RequestSize(const Node& node, int axis) override;

 protected:
  void Redraw(Drawing& look, vec2 size) override;
  bool Changed(vec2 size, float pixelsPerUnit) override;

 private:
  struct Look {
    std::shared_ptr<Sprite> sprite;
    bool keepShape = false, cropped = false, tiled = false;
    float borderScale = 0, rounding = 0, shadow = 0;
    PictureFill fill;
    bool operator==(const Look&) const = default;
  } drawn_;
};

}  // namespace engine
