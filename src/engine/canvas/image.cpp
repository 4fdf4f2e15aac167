/*
 * Draws a sprite or a plain rectangle in the widget's area. `Changed` stores the fields that shape
 * the picture in `drawn_`, and `Redraw` takes the fill from there, so it relies on `Changed`
 * having run. `Redraw` then goes from special to plain and returns at the first way of drawing
 * that fits; the order of its tests decides which field wins.
 */
#include "engine/canvas/image.h"

namespace engine {

REGISTER_COMPONENT(Image)

SizeRequest Image::RequestSize(const Node&, int axis) {
  return {0, sprite && !tiled ? sprite->Size()[axis] * 100 / sprite->pixelsPerUnit : 0, 0};
}

bool Image::Changed(vec2, float) {
  Look now{
      sprite,      keepShape, cropped, tiled,
      borderScale, rounding,  shadow,  {fillWay, Clamp01(fillAmount), fillReversed, fillStart}};
  if (now == drawn_) return false;
  drawn_ = std::move(now);
  return true;
}

void Image::Redraw(Drawing& look, vec2 size) {
  static const Sprite white(std::make_shared<Texture>(4, 4));
  Rect area{vec2(0), size};
  if (sprite && keepShape) {
    vec2 fitted = sprite->Size();
    // The smaller factor fits both sides: a 200x100 sprite in a 100x100 area gets min(0.5, 1),
    // becomes 100x50 and is centred at y 25 to 75.
    fitted *= std::min(size.x / fitted.x, size.y / fitted.y);
    area = {(size - fitted) * 0.5f, (size + fitted) * 0.5f};
  }
  const PictureFill& fill = drawn_.fill;
  if (fill.amount < 1 && fill.method != PictureFill::Method::Radial && sprite &&
      sprite->border != vec4(0)) {
    // A nine-slice bar is shortened instead of cut, so that it keeps its borders.
    int axis = fill.method == PictureFill::Method::Horizontal ? 0 : 1;
    // At an amount of 0.25 a bar 200 wide loses 150 units.
    float cut = (area.max - area.min)[axis] * (1 - fill.amount);
    (fill.reversed ? area.min[axis] += cut : area.max[axis] -= cut);
    if (fill.amount > 0) look.Sliced(*sprite, area, {}, borderScale);
    return;
  }
  if (fill.amount < 1) return look.Filled(sprite ? *sprite : white, area, fill);
  if (sprite) {
    if (tiled) return look.Tiled(*sprite, area);
    if (cropped) {
      const vec2 whole = sprite->Size();
      // The largest part of the sprite with the area's proportions: for a 200x100 sprite in a
      // 50x50 area, 100x100, starting 50 from the sprite's left edge.
      const vec2 shown = size * std::min(whole.x / size.x, whole.y / size.y);
      const vec2 corner = vec2(sprite->rectangle) + (whole - shown) * 0.5f;
      return look.Image(Sprite(sprite->texture, {corner, shown}), area);
    }
    if (sprite->border != vec4(0)) return look.Sliced(*sprite, area, {}, borderScale);
    return look.Image(*sprite, area);
  }
  if (shadow > 0) {
    vec2 offset(0, -shadow * 0.4f);
    look.Shadow({area.min + offset, area.max + offset}, rounding, shadow, {0, 0, 0, 0.25f});
  }
  if (rounding > 0) return look.Rounded(area, rounding, {});
  look.Rectangle(area, {});
}

}  // namespace engine
