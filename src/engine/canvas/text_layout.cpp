#include "engine/canvas/text_layout.h"

#include <linebreak.h>

#include <limits>

#include "engine/core/utf.h"
#include "engine/core/values.h"

namespace engine {

namespace {
constexpr float NoLimit = std::numeric_limits<float>::max();
constexpr float MaxLetterPixels = 500;

/// The style of a range of the text.
struct Look {
  float size;
  bool bold, colored;
  Color color;
  bool operator==(const Look&) const = default;
};

/// A line of the text: the characters from `begin` to `end`. The spaces at a line break, from
/// `shown` on, take no room. Lengths are in pixels.
struct Row {
  std::size_t begin, shown, end;
  float width;
  int letter;  // the size of the largest letter
  bool ellipsis = false;
};

/// Reads a text and breaks it into rows. All texts share one instance, to reuse its memory.
class Composer {
 public:
  std::vector<std::size_t> positions;  // the byte offsets of all characters and of the text's end
  std::vector<int> looks;              // for each character, the index of its style in `allLooks`
  std::vector<Look> allLooks;
  std::vector<Fonts::Shaped> letters, ellipsis;
  std::vector<Row> rows;
  float height = 0;

  void Read(std::string_view text, const TextStyle& style) {
    points_.clear();
    positions.clear();
    looks.clear();
    allLooks.assign(1, {style.size, style.bold, false, {}});
    open_.assign(1, {"", 0});
    for (std::size_t at = 0; at < text.size();) {
      if (style.tags && text[at] == '<' && ReadTag(text, at)) continue;
      positions.push_back(at);
      looks.push_back(open_.back().look);
      points_ += Utf::Next(text, at);
      if ((points_.back() & 0xFFFFF800) == 0xD800) points_.back() = Utf::Unknown;
    }
    positions.push_back(text.size());

    breaks_.resize(points_.size());
    if (!points_.empty())
      set_linebreaks_utf32(reinterpret_cast<const utf32_t*>(points_.data()), points_.size(), "zh",
                           breaks_.data());
    letters.clear();
    for (std::size_t begin = 0, end; begin < points_.size(); begin = end) {
      bool bold = allLooks[looks[begin]].bold;
      for (end = begin; end < points_.size() && allLooks[looks[end]].bold == bold;) ++end;
      Fonts::Shape(std::u32string_view(points_).substr(begin, end - begin),
                   static_cast<std::uint32_t>(begin), bold, letters);
    }
    advances_.assign(points_.size(), 0);
    startsLetter_.assign(points_.size(), false);
    for (auto& letter : letters) {
      if (points_[letter.character] == '\t') letter.advance *= 4;
      advances_[letter.character] += letter.advance;
      startsLetter_[letter.character] = true;
    }
  }

  /// The font size of a character in pixels, at `scale` pixels per unit.
  int Pixels(std::size_t character, float scale) const {
    float pixels = allLooks[character < looks.size() ? looks[character] : 0].size * scale;
    return pixels > 1 ? RoundToInt(std::min(pixels, MaxLetterPixels)) : 1;
  }
  float Advance(std::size_t character, float scale) const {
    return advances_[character] * Pixels(character, scale);
  }
  /// False for a combining mark, which is drawn over the letter before it.
  bool Starts(std::size_t character) const { return startsLetter_[character]; }
  bool IsSpace(std::size_t character) const {
    char32_t point = points_[character];
    return point == ' ' || point == 0x3000 || point == '\t' || EndsLine(character);
  }

  /// Breaks the text into rows of at most `width` pixels. Returns false if a word was broken.
  bool Break(float width, float scale, float lineSpacing) {
    rows.clear();
    height = 0;
    bool whole = true;
    // `lastBreak`: the last place where the row can be broken.
    std::size_t begin = 0, lastBreak = 0;
    float x = 0;
    auto finish = [&](std::size_t end, bool wrapped) {
      Row row{begin, end, end, 0, 0};
      while (row.shown > begin && (wrapped ? IsSpace(row.shown - 1) : EndsLine(row.shown - 1)))
        --row.shown;
      for (std::size_t i = begin; i < row.shown; ++i) {
        row.width += Advance(i, scale);
        row.letter = std::max(row.letter, Pixels(i, scale));
      }
      if (!row.letter) row.letter = Pixels(begin, scale);
      rows.push_back(row);
      height += row.letter * Fonts::LineHeight * (rows.size() > 1 ? lineSpacing : 1);
      begin = lastBreak = end;
      x = 0;
    };
    for (std::size_t i = 0; i < points_.size(); ++i) {
      x += Advance(i, scale);
      // Half a pixel of tolerance, so that a text fits into the size that was measured for it.
      if (x > width + 0.5f && !IsSpace(i) && i > begin) {
        std::size_t end = lastBreak > begin ? lastBreak : i;
        while (end > begin + 1 && !startsLetter_[end]) --end;
        whole &= lastBreak > begin;
        finish(end, true);
        i = end - 1;
        continue;
      }
      if (breaks_[i] == LINEBREAK_ALLOWBREAK) lastBreak = i + 1;
      if (EndsLine(i) && breaks_[i] == LINEBREAK_MUSTBREAK) finish(i + 1, false);
    }
    finish(points_.size(), false);
    return whole;
  }

  /// Cuts rows that are too wide, and rows beyond the height, with an ellipsis. Returns false if
  /// everything fits.
  bool Shorten(vec2 room, float scale, float lineSpacing) {
    std::size_t count = 1;
    float used = rows[0].letter * Fonts::LineHeight;
    while (count < rows.size() &&
           (used += rows[count].letter * Fonts::LineHeight * lineSpacing) <= room.y + 0.5f)
      ++count;
    bool any = false;
    for (std::size_t i = 0; i < count; ++i) {
      Row& row = rows[i];
      bool last = i + 1 == count && count < rows.size();
      if (row.width <= room.x + 0.5f && !last) continue;
      any = row.ellipsis = true;
      ellipsis.clear();
      Fonts::Shape(U"\u2026", 0, allLooks[0].bold, ellipsis);
      float dots = 0;
      for (const auto& dot : ellipsis) dots += dot.advance * row.letter;
      while (row.shown > row.begin && (row.width + dots > room.x + 0.5f || IsSpace(row.shown - 1) ||
                                       (row.shown < row.end && !Starts(row.shown))))
        row.width -= Advance(--row.shown, scale);
      row.width += dots;
    }
    rows.resize(count);
    height = 0;
    for (const auto& row : rows)
      height += row.letter * Fonts::LineHeight * (&row == &rows[0] ? 1 : lineSpacing);
    return any;
  }

  float WidestRow() const {
    float widest = 0;
    for (const auto& row : rows) widest = std::max(widest, row.width);
    return widest;
  }

 private:
  struct OpenTag {
    std::string_view name;
    int look;
  };

  bool EndsLine(std::size_t character) const {
    char32_t point = points_[character];
    return (point >= '\n' && point <= '\r') || point == 0x85 || point == 0x2028 || point == 0x2029;
  }

  /// Reads a markup tag and moves `at` behind it. Returns false if there is no known tag, so that
  /// the characters are shown.
  bool ReadTag(std::string_view text, std::size_t& at) {
    auto end = text.substr(at, 40).find('>');
    if (end == text.npos) return false;
    std::string_view tag = text.substr(at + 1, end - 1);
    if (tag.starts_with('/')) {
      auto opened = open_.end();
      while (--opened != open_.begin() && opened->name != tag.substr(1)) {
      }
      if (opened == open_.begin()) return false;
      open_.erase(opened, open_.end());
    } else {
      auto equals = std::min(tag.find('='), tag.size());
      std::string_view name = tag.substr(0, equals);
      std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
      if (value.size() > 1 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
      Look look = allLooks[open_.back().look];
      double size;
      if (name == "b" && value.empty()) {
        look.bold = true;
      } else if (name == "color" && value.starts_with('#') && ReadColor(value, look.color)) {
        look.colored = true;
      } else if (name == "size" && ReadNumber(value, size) && size > 0) {
        look.size = static_cast<float>(size);
      } else {
        return false;
      }
      open_.push_back({name, static_cast<int>(allLooks.size())});
      allLooks.push_back(look);
    }
    at += end + 1;
    return true;
  }

  std::u32string points_;
  std::vector<char> breaks_;
  std::vector<float> advances_;  // each character's advance width, relative to its font size
  std::vector<bool> startsLetter_;
  std::vector<OpenTag> open_;
};

Composer& TheComposer() {
  static Composer composer;
  return composer;
}
}  // namespace

vec2 MeasureText(std::string_view text, const TextStyle& style, float scale, float width) {
  Composer& composer = TheComposer();
  composer.Read(text, style);
  composer.Break(width > 0 && style.wrap ? width * scale : NoLimit, scale, style.lineSpacing);
  return glm::ceil(vec2(composer.WidestRow(), composer.height)) / scale;
}

bool TextLayout::Set(std::string_view text, const TextStyle& style, vec2 area, float scale) {
  scale = std::max(scale, 0.01f);
  if (scale == scale_ && area == area_ && text == text_ && style == style_) return false;
  text_ = text;
  style_ = style;
  area_ = area;
  scale_ = scale;
  letters_.clear();
  lines_.clear();
  stops_.clear();
  shortened_ = false;

  Composer& composer = TheComposer();
  composer.Read(text, style);
  const vec2 room = area * scale;
  const float width = style.wrap && room.x > 0 ? room.x : NoLimit;
  float shrink = 1;  // all font sizes are multiplied by this, so that the text fits into the area
  auto fits = [&](float factor) {
    return composer.Break(width, scale * factor, style.lineSpacing) &&
           composer.height <= room.y + 0.5f && composer.WidestRow() <= room.x + 0.5f;
  };
  if (style.smallestSize > 0 && style.smallestSize < style.size && !fits(1)) {
    int small = RoundToInt(style.smallestSize * scale), large = RoundToInt(style.size * scale);
    while (large - small > 1) {
      int middle = (small + large) / 2;
      (fits(middle / scale / style.size) ? small : large) = middle;
    }
    shrink = small / scale / style.size;
  }
  fontSize_ = style.size * shrink;
  const float size = scale * shrink;  // pixels per unit of font size
  composer.Break(width, size, style.lineSpacing);
  if (style.overflow == TextOverflow::Ellipsis)
    shortened_ = composer.Shorten(room, size, style.lineSpacing);
  size_ = vec2(composer.WidestRow(), composer.height) / scale;

  const int column = static_cast<int>(style.align) % 3, line = static_cast<int>(style.align) / 3;
  float top = room.y - (room.y - composer.height) * line / 2;
  auto letter = composer.letters.begin();
  for (const auto& row : composer.rows) {
    float height = row.letter * Fonts::LineHeight;
    top -= lines_.empty() ? height : height * style.lineSpacing;
    float baseline = std::round(top + row.letter * (Fonts::LineHeight - Fonts::Ascent));
    float x = std::round((room.x - row.width) * column / 2);
    std::size_t firstStop = stops_.size();
    auto place = [&](const Fonts::Shaped& shaped, std::size_t character) {
      int pixels = composer.Pixels(character, size);
      if (!composer.IsSpace(character)) {
        // Small letters are placed at quarters of a pixel, and large ones at whole pixels.
        int steps = pixels < 48 ? 4 : 1;
        auto quarters = static_cast<int>(std::floor((x + shaped.offset.x * pixels) * steps + 0.5f) *
                                         (4 / steps));
        const Look& look = composer.allLooks[composer.looks[character]];
        letters_.push_back({{.index = shaped.index,
                             .pixels = static_cast<std::uint16_t>(pixels),
                             .face = shaped.face,
                             .shift = static_cast<std::uint8_t>(quarters & 3)},
                            {quarters >> 2, baseline + std::round(shaped.offset.y * pixels)},
                            look.colored,
                            look.color});
      }
      x += shaped.advance * pixels;
    };
    while (letter != composer.letters.end() && letter->character < row.begin) ++letter;
    for (std::size_t i = row.begin; i < row.shown; ++i) {
      if (composer.Starts(i)) stops_.push_back({composer.positions[i], x / scale});
      for (; letter != composer.letters.end() && letter->character == i; ++letter)
        place(*letter, i);
    }
    stops_.push_back({composer.positions[row.shown], x / scale});
    if (row.ellipsis)
      for (const auto& dots : composer.ellipsis) place(dots, row.shown ? row.shown - 1 : 0);
    lines_.push_back({top / scale, height / scale, firstStop, stops_.size()});
  }
  return true;
}

TextLayout::Caret TextLayout::CaretAt(std::size_t position) const {
  if (lines_.empty()) return {};
  auto line = lines_.end() - 1;
  while (line != lines_.begin() && stops_[line->firstStop].position > position) --line;
  std::size_t stop = line->firstStop;
  while (stop + 1 < line->endStop && stops_[stop + 1].position <= position) ++stop;
  return {{stops_[stop].x, line->foot}, line->height};
}

std::size_t TextLayout::PositionAt(vec2 point) const {
  if (lines_.empty()) return 0;
  auto line = lines_.begin();
  while (line + 1 != lines_.end() && point.y < line->foot) ++line;
  auto nearest = std::min_element(stops_.begin() + line->firstStop, stops_.begin() + line->endStop,
                                  [&](const Stop& a, const Stop& b) {
                                    return std::abs(a.x - point.x) < std::abs(b.x - point.x);
                                  });
  return nearest->position;
}

}  // namespace engine
