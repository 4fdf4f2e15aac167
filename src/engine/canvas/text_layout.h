// Line breaking and glyph placement.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/font.h"
#include "engine/core/describe.h"
#include "engine/core/math.h"

namespace engine {

enum class TextAlign {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};
DESCRIBE_ENUM(TextAlign, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
              LowerLeft, LowerCenter, LowerRight)

/// What happens to text that is larger than its area.
enum class TextOverflow { Show, Ellipsis };
DESCRIBE_ENUM(TextOverflow, Show, Ellipsis)

struct TextStyle {
  float size = 28;         // the font size, in canvas units
  float smallestSize = 0;  // if above 0, the font may shrink to this size so that the text fits
  bool bold = false;
  bool wrap = true;  // breaks lines at the width of the area
  /// Markup (<b>, <color=#RRGGBB>, <size=20> and closing tags) is applied, not shown.
  bool tags = true;
  float lineSpacing = 1;  // a factor of the font's line height
  TextAlign align = TextAlign::MiddleCenter;
  TextOverflow overflow = TextOverflow::Show;
  bool operator==(const TextStyle&) const = default;
};

/// A text that is laid out in an area. Points are in canvas units from the area's lower left
/// corner, with y up. Positions in the text are byte offsets. Invalid UTF-8 is allowed.
class TextLayout {
 public:
  /// Lays the text out and returns true. If the arguments are those of the last call, it does
  /// nothing and returns false. `scale` is the pixels per unit for which glyphs are rasterised.
  bool Set(std::string_view text, const TextStyle& style, vec2 area, float scale = 1);

  /// The width of the longest line and the height of all lines, in canvas units.
  vec2 Size() const { return size_; }
  /// The font size in use: the style's `size`, or less if the text was shrunk to fit.
  float FontSize() const { return fontSize_; }
  int LineCount() const { return static_cast<int>(lines_.size()); }
  /// True if the text was cut off with an ellipsis.
  bool Shortened() const { return shortened_; }

  /// The vertical line at which a caret stands before a position of the text.
  struct Caret {
    vec2 foot{0};
    float height = 0;
  };
  Caret CaretAt(std::size_t position) const;
  /// The byte offset in the text that is nearest to a point: where a click puts the caret.
  std::size_t PositionAt(vec2 point) const;

  /// A placed glyph, ready for the Painter.
  struct Letter {
    GlyphKey glyph;
    vec2 pen;      // the glyph's baseline origin, in pixels from the text area's lower left corner
    bool colored;  // true if a <color> tag gave the glyph a colour of its own
    Color color;
  };
  const std::vector<Letter>& Letters() const { return letters_; }
  float Scale() const { return scale_; }

 private:
  struct Line {
    float foot, height;
    std::size_t firstStop, endStop;
  };
  /// A caret position between two characters.
  struct Stop {
    std::size_t position;
    float x;
  };

  std::string text_;
  TextStyle style_;
  vec2 area_{0}, size_{0};
  float scale_ = 0, fontSize_ = 0;
  bool shortened_ = false;
  std::vector<Letter> letters_;
  std::vector<Line> lines_;
  std::vector<Stop> stops_;
};

/// The size in canvas units that a text needs when it wraps at `width`; with a width of 0, lines
/// break only where the text says so. It is neither shrunk to fit nor cut off with an ellipsis.
vec2 MeasureText(std::string_view text, const TextStyle& style, float scale = 1, float width = 0);

}  // namespace engine
