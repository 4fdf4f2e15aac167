// A text label on a canvas.
#pragma once

#include "engine/canvas/widget.h"

namespace engine {

/// A text label: <Text text="Hello &lt;color=#FF8800>you&lt;/color>" fontSize="40"/>
class Text : public Graphic {
 public:
  std::string text;
  float fontSize = 28;
  /// If this is above 0, the font shrinks down to this size until the text fits its area.
  float smallestSize = 0;
  bool bold = false;
  bool wrap = true;  // breaks lines at the width of the area
  bool tags = true;  // <b>, <color=#RRGGBB> and <size=20> are read instead of shown
  /// True if the text names keys. It is shown with the letters of the player's keyboard layout, as
  /// Input::NameKeys says.
  bool namesKeys = false;
  float lineSpacing = 1;
  TextAlign align = TextAlign::MiddleCenter;
  TextOverflow overflow = TextOverflow::Show;
  float outline = 0;  // the outline's width in canvas units; 0 for no outline
  Color outlineColor = TextEffect().outlineColor;
  float shadow = 0;  // the shadow's blur in canvas units; 0 for no shadow
  DESCRIBE(Text, Graphic, text, fontSize, smallestSize, bold, wrap, tags, namesKeys, lineSpacing,
           align, overflow, outline, outlineColor, shadow)

  /// An offset of the letters within their area, in canvas units. Text fields scroll with it.
  vec2 shift{0};
  /// Lays the text out for an area of `size` canvas units, ignoring the scroll offset `shift`.
  const TextLayout& LayOut(vec2 size, float pixelsPerUnit);

  SizeRequest RequestSize(const Node& node, int axis) override;

 protected:
  bool Changed(vec2 size, float pixelsPerUnit) override;
  void Redraw(Drawing& look, vec2 size) override;
  // Only the alpha tints everything: glyphs that a tag has coloured keep their colour.
  Color Tint() const override { return {1, 1, 1, color.a}; }

 private:
  TextStyle Style() const;
  bool Set(TextLayout& letters, const TextStyle& style, vec2 size, float pixelsPerUnit) const;

  TextLayout letters_;
  bool laidOut_ = false;    // true if the text was laid out again since it was drawn
  TextLayout measured_[2];  // cached layouts for the preferred width and height
  Color drawnColor_;
  vec2 drawnShift_{0};
  TextEffect drawnEffect_;
};

}  // namespace engine
