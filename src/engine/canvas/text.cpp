/*
 * Measures, lays out and draws a widget's text. RequestSize works on separate layouts in
 * measured_, one for each axis, and so leaves letters_ alone. LayOut fills letters_, Changed
 * compares the present look with the one stored last, and Redraw uses the values that Changed has
 * stored.
 */
#include "engine/canvas/text.h"

#include "engine/canvas/stage.h"
#include "engine/input/input.h"

namespace engine {

REGISTER_COMPONENT(Text)

TextStyle Text::Style() const {
  return {fontSize, smallestSize, bold, wrap, tags, lineSpacing, align, overflow};
}

bool Text::Set(TextLayout& letters, const TextStyle& style, vec2 size, float pixelsPerUnit) const {
  if (namesKeys) return letters.Set(Input::NameKeys(text), style, size, pixelsPerUnit);
  return letters.Set(text, style, size, pixelsPerUnit);
}

const TextLayout& Text::LayOut(vec2 size, float pixelsPerUnit) {
  // Collected with |= because LayOut can run several times before Changed reads and clears the
  // flag.
  laidOut_ |= Set(letters_, Style(), size, pixelsPerUnit);
  return letters_;
}

SizeRequest Text::RequestSize(const Node& node, int axis) {
  TextStyle style = Style();
  // The request is for the unshrunk text. Its height depends on node.size.x, so the width has to
  // be laid out first.
  style.smallestSize = 0;
  style.overflow = TextOverflow::Show;
  if (axis == 0) style.wrap = false;
  Set(measured_[axis], style, {axis == 0 ? 0 : node.size.x, 0}, node.scale);
  float length = std::ceil(measured_[axis].Size()[axis]);
  // These are the minimum, preferred and flexible lengths. A text whose letters can't shrink needs
  // at least its full height.
  return {axis == 1 && smallestSize <= 0 ? length : 0, length, 0};
}

bool Text::Changed(vec2 size, float pixelsPerUnit) {
  TextEffect effect{.outline = outline, .outlineColor = outlineColor, .shadow = shadow};
  // The alpha is left out, so fading the text counts as no change.
  Color opaque{Clamp01(color.r), Clamp01(color.g), Clamp01(color.b), 1};
  LayOut(size, pixelsPerUnit);
  bool changed = std::exchange(laidOut_, false) || drawnEffect_ != effect ||
                 drawnColor_ != opaque || drawnShift_ != shift;
  drawnEffect_ = effect;
  drawnColor_ = opaque;
  drawnShift_ = shift;
  return changed;
}

void Text::Redraw(Drawing& look, vec2) { look.Text(letters_, shift, drawnColor_, drawnEffect_); }

}  // namespace engine
