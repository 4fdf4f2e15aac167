// Draws the tiles of all blocks, content/blocks/sheet.png, from the recipes in tools/tiles/. Run
// build/everyday/tools/build-tiles in the game's folder after changing one.
//
//   <tile name="Oak planks" at="0 28" color="oak">
//     <fill grain="0.5" size="14 1.5"/>
//     <bricks rows="4" columns="1" shift="0.4"/>
//   </tile>
//
// A tile is painted layer by layer, each a record below. Layers don't mix colours: they set the
// brightness of a pixel, which selects one of the few shades of a palette colour. Light comes from
// above and from the left. Tiles are seamless: what crosses one edge continues at the opposite
// edge.
#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <fstream>
#include <iostream>
#include <map>
#include <numeric>
#include <random>
#include <sstream>

#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/graphics/texture.h"
#include "palette.h"

using engine::Clamp01, engine::vec2;

namespace {
constexpr int Side = 32;   // the width and height of a tile, in pixels
constexpr int Tiles = 32;  // the number of tiles in a row of the sheet

// The tile that is being painted

struct Dot {
  const PaletteColor* color = nullptr;  // null: the pixel is transparent
  float shade = 0;                      // 0..1, from dark to light
  float alpha = 1;
};

class Tile {
 public:
  std::uint32_t seed = 0;

  /// Returns a pixel, counted from the lower left corner. Coordinates wrap around at the edges.
  Dot& At(int x, int y) { return dots_[(y & (Side - 1)) * Side + (x & (Side - 1))]; }
  template <class Change>
  void ForEach(const Change& change) {
    for (int y = 0; y < Side; ++y)
      for (int x = 0; x < Side; ++x) change(At(x, y), x, y);
  }
  /// Replaces a pixel. Without a colour in `paint` it keeps its colour.
  void Put(int x, int y, Paint paint, float shade) {
    Dot& dot = At(x, y);
    if (paint.color) dot.color = paint.color;
    dot.shade = shade;
    dot.alpha = 1;
  }

 private:
  std::array<Dot, Side * Side> dots_{};
};

// Random numbers that are the same in each run

std::uint32_t Hash(std::uint32_t a, std::uint32_t b, std::uint32_t seed) {
  std::uint32_t h = a * 0x8DA6B343u ^ b * 0xD8163841u ^ seed * 0xCB1AB31Fu;
  h = (h ^ h >> 15) * 0x2C1B3C6Du;
  h = (h ^ h >> 12) * 0x297A2D39u;
  return h ^ h >> 15;
}
/// Returns a random number from -1 to 1, which depends only on the arguments.
float Random(int a, int b, std::uint32_t seed) { return Hash(a, b, seed) * 0x1p-31f - 1; }

/// Returns smooth, seamless noise from -1 to 1 that changes over about `size` pixels.
float Noise(float x, float y, vec2 size, std::uint32_t seed) {
  auto cells = [](float size) { return std::max(1, engine::RoundToInt(Side / size)); };
  int columns = cells(size.x), rows = cells(size.y);
  float u = x * columns / Side, v = y * rows / Side;
  int i = int(std::floor(u)), j = int(std::floor(v));
  auto at = [&](int a, int b) {
    return Random((a % columns + columns) % columns, (b % rows + rows) % rows, seed);
  };
  float s = glm::smoothstep(0.0f, 1.0f, u - i), t = glm::smoothstep(0.0f, 1.0f, v - j);
  return glm::mix(glm::mix(at(i, j), at(i + 1, j), s), glm::mix(at(i, j + 1), at(i + 1, j + 1), s),
                  t);
}

/// Returns the offset from one position to another, across the tile's edges if that is shorter.
vec2 Offset(vec2 from, vec2 to) {
  vec2 offset = to - from;
  return offset - glm::round(offset / float(Side)) * float(Side);
}

/// Returns random positions that keep their distance from one another.
std::vector<vec2> Scattered(int count, std::uint32_t seed) {
  std::mt19937 random(seed);
  auto next = [&] { return vec2(random() % 3200, random() % 3200) / 100.0f; };
  std::vector<vec2> positions;
  while (int(positions.size()) < count) {
    vec2 best{0};
    float maxDistance = -1;
    for (int tries = 0; tries < 24; ++tries) {
      vec2 position = next();
      float nearest = 1e9f;
      for (vec2 other : positions)
        nearest = std::min(nearest, glm::length(Offset(position, other)));
      if (nearest > maxDistance) maxDistance = nearest, best = position;
    }
    positions.push_back(best);
  }
  return positions;
}

/// Returns how much light falls on a slope that faces the direction `towards`.
float Lit(vec2 towards) { return glm::dot(towards, glm::normalize(vec2(-1, 1.4f))); }

// The layers. `color` is the tile's own unless it is given. `shade` is 0..1, or the change of the
// shade in layers that modify what is below them.

struct Layer {
  Paint color;
  DESCRIBE(Layer, void, color)
};

/// Fills the whole tile. `grain` is the strength of the noise in its shade, and `size` the noise's
/// scale in pixels.
struct Fill : Layer {
  float shade = 0.5f, grain = 0.2f, alpha = 1;
  vec2 size{5, 5};
  DESCRIBE(Fill, Layer, shade, grain, alpha, size)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      float soft = Noise(x, y, size, tile.seed), fine = Noise(x, y, size * 0.5f, tile.seed + 1);
      dot = {color.color, shade + grain * (soft + 0.6f * fine), alpha};
    });
  }
};

/// Rows of bricks, planks or tiles, with gaps between them.
struct Bricks : Layer {
  int rows = 4, columns = 2;
  float shift = 0.5f;  // the offset of each row from the one below, in bricks
  int gap = 1;         // pixels
  float depth = -0.25f;
  float bevel = 0.12f, variety = 0.08f;
  bool upright = false;  // turns the rows by 90 degrees
  DESCRIBE(Bricks, Layer, rows, columns, shift, gap, depth, bevel, variety, upright)

  void Draw(Tile& tile) const {
    int high = Side / rows, wide = Side / columns;
    tile.ForEach([&](Dot& dot, int x, int y) {
      int across = upright ? y : x, up = upright ? Side - 1 - x : y;
      int row = up / high;
      int moved = (across + engine::RoundToInt(row * shift * wide)) % Side;
      int column = moved / wide, inX = moved % wide, inY = up % high;
      if (inY < gap || (columns * gap > 0 && inX < gap && shift >= 0)) {
        if (color.color) dot.color = color.color;
        dot.shade += depth;
        return;
      }
      dot.shade += variety * Random(row, column, tile.seed + 7);
      if (inY == high - 1) dot.shade += bevel;
      if (inY == gap) dot.shade -= bevel;
      if (inX == gap) dot.shade += bevel * 0.5f;
      if (inX == wide - 1) dot.shade -= bevel * 0.5f;
    });
  }
};

/// Irregular stones side by side, with gaps between them.
struct Stones : Layer {
  int count = 9;
  float gap = 1.2f;  // pixels
  float depth = -0.3f, bevel = 0.25f, variety = 0.12f;
  DESCRIBE(Stones, Layer, count, gap, depth, bevel, variety)

  void Draw(Tile& tile) const {
    auto centers = Scattered(count, tile.seed);
    float reach = Side / std::sqrt(float(count)) * 0.62f;
    tile.ForEach([&](Dot& dot, int x, int y) {
      vec2 here(x + 0.5f, y + 0.5f);
      float nearest = 1e9f, second = 1e9f;
      int stone = 0;
      for (int i = 0; i < count; ++i) {
        vec2 offset = Offset(centers[i], here);
        float distance = glm::length(offset);
        if (distance < nearest)
          second = nearest, nearest = distance, stone = i;
        else
          second = std::min(second, distance);
      }
      if (second - nearest < gap) {
        if (color.color) dot.color = color.color;
        dot.shade += depth;
        return;
      }
      dot.shade += variety * Random(stone, 0, tile.seed + 7) +
                   bevel * Lit(Offset(centers[stone], here)) / reach;
    });
  }
};

/// Scattered round specks.
struct Flecks : Layer {
  int count = 8;
  vec2 size{1.5f, 3};  // the smallest and the largest, in pixels
  float shade = 0.15f, bevel = 0.15f;
  float flat = 1;  // the height of a speck as a fraction of its width
  DESCRIBE(Flecks, Layer, count, size, shade, bevel, flat)

  void Draw(Tile& tile) const {
    auto centers = Scattered(count, tile.seed + 3);
    for (int i = 0; i < count; ++i) {
      float radius = glm::mix(size.x, size.y, Random(i, 1, tile.seed) * 0.5f + 0.5f) / 2;
      int reach = int(std::ceil(radius));
      vec2 center = glm::floor(centers[i]);
      for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
          vec2 offset(dx, dy / flat);
          if (glm::length(offset) > radius) continue;
          Dot& dot = tile.At(int(center.x) + dx, int(center.y) + dy);
          if (color.color) dot.color = color.color;
          dot.alpha = 1;
          dot.shade += shade + bevel * Lit(offset) / std::max(radius, 1.0f);
        }
    }
  }
};

/// Short, upright blades of grass, which are brighter at the tip.
struct Blades : Layer {
  int count = 40;
  vec2 length{2, 4};
  float shade = 0.2f;
  DESCRIBE(Blades, Layer, count, length, shade)

  void Draw(Tile& tile) const {
    auto feet = Scattered(count, tile.seed + 4);
    for (int i = 0; i < count; ++i) {
      int high =
          engine::RoundToInt(glm::mix(length.x, length.y, Random(i, 2, tile.seed) * 0.5f + 0.5f));
      float bright = shade * (1 + 0.4f * Random(i, 3, tile.seed));
      for (int k = 0; k < high; ++k) {
        Dot& dot = tile.At(int(feet[i].x), int(feet[i].y) + k);
        if (color.color) dot.color = color.color;
        dot.shade += bright * (k + 1) / high;
      }
      tile.At(int(feet[i].x) + 1, int(feet[i].y)).shade -= shade * 0.4f;
    }
  }
};

/// Overlapping leaves, which also cover transparent pixels.
struct Leaves : Layer {
  int count = 34;
  float size = 6, shade = 0.55f, variety = 0.16f, bevel = 0.2f, slim = 0.7f;
  DESCRIBE(Leaves, Layer, count, size, shade, variety, bevel, slim)

  void Draw(Tile& tile) const {
    auto centers = Scattered(count, tile.seed + 5);
    std::vector<int> order(count);
    for (int i = 0; i < count; ++i) order[i] = i;
    std::shuffle(order.begin(), order.end(), std::mt19937(tile.seed));
    for (int n = 0; n < count; ++n) {
      int i = order[n];
      float angle = Random(i, 4, tile.seed) * 1.2f + 0.8f, radius = size / 2;
      vec2 along(std::cos(angle), std::sin(angle)), across(-along.y, along.x);
      float own = shade + variety * Random(i, 5, tile.seed) + variety * (float(n) / count - 0.5f);
      int reach = int(radius) + 2;
      vec2 center = glm::floor(centers[i]) + 0.5f;
      for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
          vec2 offset(dx, dy);
          float d =
              glm::length(vec2(glm::dot(offset, along), glm::dot(offset, across) / slim)) / radius;
          if (d > 1) continue;
          float edge = d > 0.72f && Lit(offset) < 0 ? -bevel : 0;
          tile.Put(int(center.x) + dx, int(center.y) + dy, color,
                   own + edge + bevel * 0.6f * Lit(offset) / radius);
        }
    }
  }
};

/// A ragged fringe that hangs down from the upper edge, such as grass over earth.
struct Fringe : Layer {
  float height = 7, variety = 3, shade = 0.55f, grain = 0.15f;
  DESCRIBE(Fringe, Layer, height, variety, shade, grain)

  void Draw(Tile& tile) const {
    for (int x = 0; x < Side; ++x) {
      float deep = height + variety * (0.7f * Noise(x, 0, vec2(4, Side), tile.seed + 6) +
                                       0.6f * Random(x / 2, 0, tile.seed + 6));
      int rows = std::max(1, engine::RoundToInt(deep));
      for (int k = 0; k < rows; ++k) {
        int y = Side - 1 - k;
        float soft = grain * Noise(x, y, vec2(2.5f, 4), tile.seed + 8);
        float rim = k == rows - 1 ? -0.12f : k < 2 ? 0.12f : 0;
        tile.Put(x, y, color, shade + soft + rim);
      }
      tile.At(x, Side - 1 - rows).shade -= 0.22f;
    }
  }
};

/// A border around the tile, raised or sunk.
struct Frame : Layer {
  int width = 2;
  float shade = 0, bevel = 0.15f;
  DESCRIBE(Frame, Layer, width, shade, bevel)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      int left = x, high = Side - 1 - y;
      int edge = std::min({left, y, Side - 1 - x, high});
      if (edge >= width) return;
      if (color.color) dot = {color.color, 0.5f, 1};
      dot.shade += shade;
      bool lit = high == edge || left == edge;
      if (edge == 0) dot.shade += lit ? bevel : -bevel;
      if (edge == width - 1 && width > 1) dot.shade += lit ? -bevel * 0.6f : bevel * 0.6f;
    });
  }
};

/// A filled box between two corners, with light on its edges.
struct Panel : Layer {
  vec2 from{4, 4}, to{27, 27};
  float shade = 0.5f, grain = 0.05f, bevel = 0.15f;
  float round = 0;  // the radius of the corners, in pixels
  DESCRIBE(Panel, Layer, from, to, shade, grain, bevel, round)

  void Draw(Tile& tile) const {
    auto inside = [&](int x, int y) {
      vec2 edge = glm::min(vec2(x, y) - from, to - vec2(x, y));
      return edge.x >= 0 && edge.y >= 0 &&
             glm::length(glm::max(round - edge, vec2(0))) <= round + 0.3f;
    };
    for (int y = int(from.y); y <= int(to.y); ++y)
      for (int x = int(from.x); x <= int(to.x); ++x) {
        if (!inside(x, y)) continue;
        float light = !inside(x - 1, y) || !inside(x, y + 1)   ? bevel
                      : !inside(x + 1, y) || !inside(x, y - 1) ? -bevel
                                                               : 0;
        tile.Put(x, y, color, shade + light + grain * Noise(x, y, vec2(4), tile.seed + 9));
      }
  }
};

/// Slanted stripes, as wide as the gaps between them.
struct Stripes : Layer {
  float shade = 0.5f;
  DESCRIBE(Stripes, Layer, shade)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot&, int x, int y) {
      if ((x + y) / 8 % 2 == 0) tile.Put(x, y, color, shade);
    });
  }
};

/// Soft upright waves of light and dark: bark, corrugated metal, columns.
struct Ridges : Layer {
  int count = 6;
  float shade = 0.2f;
  float wobble = 1;  // how far the waves bend sideways, in pixels
  DESCRIBE(Ridges, Layer, count, shade, wobble)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      float across = x + 0.5f + wobble * Noise(y, x, vec2(9, 16), tile.seed + 10);
      dot.shade += shade * std::cos(across / Side * count * 2 * float(M_PI));
    });
  }
};

/// The rings of a cut trunk.
struct Rings : Layer {
  float gap = 3.4f;  // pixels from one ring to the next
  float shade = 0.14f;
  DESCRIBE(Rings, Layer, gap, shade)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      vec2 offset(x - 15.5f, y - 15.5f);
      float d = std::pow(std::pow(std::abs(offset.x), 3.0f) + std::pow(std::abs(offset.y), 3.0f),
                         1 / 3.0f);
      d += 0.9f * Noise(x, y, vec2(9), tile.seed + 11);
      dot.shade += shade * std::cos(d / gap * 2 * float(M_PI));
    });
  }
};

/// Rows of round scales, each of which overlaps the row below.
struct Scales : Layer {
  int rows = 4, columns = 4;
  float variety = 0.08f, bevel = 0.16f, depth = -0.28f;
  DESCRIBE(Scales, Layer, rows, columns, variety, bevel, depth)

  void Draw(Tile& tile) const {
    int high = Side / rows, wide = Side / columns;
    // Returns a pixel's height above the lower rim of the row's scale at that x, and the scale's
    // column.
    auto above = [&](int x, int y, int row) {
      int moved = (x + (row & 1) * wide / 2) % Side;
      float across = (moved % wide + 0.5f) / wide * 2 - 1;
      return std::pair(y + 0.5f - high * (row + 0.5f * across * across), moved / wide);
    };
    tile.ForEach([&](Dot& dot, int x, int y) {
      int row = y / high;
      if (above(x, y, row).first < 0) --row;
      auto [up, column] = above(x, y, row);
      float shadow = above(x, y, row + 1).first;
      dot.shade += variety * Random((row + rows) % rows, column, tile.seed + 12);
      if (shadow > -1)
        dot.shade += depth;
      else if (up < 1)
        dot.shade += bevel;
      else if (shadow > -2.2f || (x + (row & 1) * wide / 2) % wide == 0)
        dot.shade += depth * 0.45f;
    });
  }
};

/// Knitted stitches.
struct Knit : Layer {
  float shade = 0.12f;
  DESCRIBE(Knit, Layer, shade)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      int stitch = x % 8, slope = stitch < 4 ? stitch : 7 - stitch;
      int place = (y + slope + 2) % 4;
      dot.shade += place == 0 ? -shade : place == 2 ? shade * 0.6f : 0;
      if (stitch == 0 || stitch == 7) dot.shade -= shade * 0.4f;
    });
  }
};

/// Irregular bright lines, as light draws them under water, or dark cracks if `shade` is negative.
struct Veins : Layer {
  float shade = 0.25f, width = 0.12f;
  vec2 size{11, 7};
  DESCRIBE(Veins, Layer, shade, width, size)

  void Draw(Tile& tile) const {
    tile.ForEach([&](Dot& dot, int x, int y) {
      float bend = 2.5f * Noise(x, y, vec2(8), tile.seed + 14);
      float near = std::abs(Noise(x + bend, y - bend, size, tile.seed + 13)) / width;
      if (near >= 1) return;
      if (color.color) dot.color = color.color;
      dot.shade += shade * (1 - near * near);
    });
  }
};

/// Changes the shade from the bottom to the top.
struct Gradient : Layer {
  float bottom = -0.1f, top = 0.1f;
  DESCRIBE(Gradient, Layer, bottom, top)

  void Draw(Tile& tile) const {
    tile.ForEach(
        [&](Dot& dot, int, int y) { dot.shade += glm::mix(bottom, top, float(y) / (Side - 1)); });
  }
};

/// Soft patches of another colour over a part of the tile.
struct Patches : Layer {
  float part = 0.3f, shade = 0, bevel = 0.15f;
  vec2 size{8, 8};
  DESCRIBE(Patches, Layer, part, shade, bevel, size)

  void Draw(Tile& tile) const {
    auto deep = [&](int x, int y) {
      float soft = Noise(x, y, size, tile.seed + 15) + 0.5f * Noise(x, y, vec2(3), tile.seed + 16);
      return part * 2 - 1 - soft;
    };
    tile.ForEach([&](Dot& dot, int x, int y) {
      if (deep(x, y) < 0) return;
      if (color.color) dot.color = color.color;
      dot.shade += shade;
      if (deep(x, y + 1) < 0 || deep(x - 1, y) < 0) dot.shade += bevel;
      if (deep(x, y - 1) < 0) dot.shade -= bevel;
    });
  }
};

/// A bunch of blades or stalks that grows from the middle of the lower edge and leans outwards.
struct Tuft : Layer {
  int count = 9;
  vec2 height{10, 24};
  float spread = 5, lean = 8, width = 2, shade = 0.5f;
  DESCRIBE(Tuft, Layer, count, height, spread, lean, width, shade)

  void Draw(Tile& tile) const {
    for (int i = 0; i < count; ++i) {
      float side = count > 1 ? 2.0f * i / (count - 1) - 1 : 0;
      if (i % 2) side = -side;  // alternates the sides, because later blades cover earlier ones
      float high = glm::mix(height.y, height.x, std::abs(side)) + 2 * Random(i, 0, tile.seed + 17);
      float own = shade + 0.14f * Random(i, 1, tile.seed + 17);
      for (int y = 0; y < int(high); ++y) {
        float t = y / high, x = 15.5f + side * (spread + lean * t * t);
        float thick = std::max(1.0f, width * (1 - t * t));
        for (float d = -thick / 2; d < thick / 2 - 0.01f; ++d) {
          int at = engine::RoundToInt(x + d);
          if (at < 0 || at >= Side || y >= Side) continue;
          tile.Put(at, y, color, own + 0.35f * (t - 0.5f) - (d > 0 ? 0.1f : 0));
        }
      }
    }
  }
};

/// A small drawing with its lower left corner at `from`. Attributes with a name of one letter
/// define the colours of the letters in it: in <drawing from="4 0" r="red 0.4" g="0.6">, r is a
/// shade of red, and g is one of the tile's own colour. All other letters are transparent.
struct Drawing {
  vec2 from{0};
  struct Ink {
    Paint color;
    float shade;
  };
  std::map<char, Ink> inks;
  std::vector<std::string> rows;

  Drawing(const pugi::xml_node& node, Paint own, engine::ReadContext& context) {
    for (const auto& attribute : node.attributes()) {
      std::string name = attribute.name(), value = attribute.value();
      if (name == "from") {
        engine::ReadAttribute(name, value, from, context);
        continue;
      }
      auto space = value.find(' ');
      Ink ink{own, 0};
      if (space != value.npos)
        engine::ReadAttribute(name, value.substr(0, space), ink.color, context);
      engine::ReadAttribute(name, value.substr(space + 1), ink.shade, context);
      inks[name[0]] = ink;
    }
    std::istringstream lines(node.child_value());
    for (std::string row; lines >> row;) rows.push_back(row);
  }

  void Draw(Tile& tile) const {
    for (int row = 0; row < int(rows.size()); ++row)
      for (int x = 0; x < int(rows[row].size()); ++x)
        if (auto ink = inks.find(rows[row][x]); ink != inks.end())
          tile.Put(int(from.x) + x, int(from.y) + int(rows.size()) - 1 - row, ink->second.color,
                   ink->second.shade);
  }
};

// Recipes

struct Recipe {
  std::string name;
  vec2 at{0};        // the column and row in the sheet, from its lower left corner
  Paint color;       // the default colour of the layers
  std::string like;  // the name of a tile whose layers are drawn first, in this tile's colour
  DESCRIBE(Recipe, void, name, at, color, like)
  REQUIRED(name)

  pugi::xml_node layers;
  engine::ReadContext* file = nullptr;
};
std::map<std::string, Recipe> recipes;

template <class T>
void DrawLayer(const pugi::xml_node& node, Tile& tile, Paint color, engine::ReadContext& from) {
  T layer;
  if (std::is_same_v<T, Fill> || std::is_same_v<T, Leaves> || std::is_same_v<T, Tuft>)
    layer.color = color;
  engine::ReadAttributes(node, layer, from);
  layer.Draw(tile);
}
template <>
void DrawLayer<Drawing>(const pugi::xml_node& node, Tile& tile, Paint color,
                        engine::ReadContext& from) {
  Drawing(node, color, from).Draw(tile);
}
const std::map<std::string, decltype(&DrawLayer<Fill>)> layers{
    {"fill", DrawLayer<Fill>},         {"bricks", DrawLayer<Bricks>},
    {"stones", DrawLayer<Stones>},     {"flecks", DrawLayer<Flecks>},
    {"blades", DrawLayer<Blades>},     {"leaves", DrawLayer<Leaves>},
    {"fringe", DrawLayer<Fringe>},     {"frame", DrawLayer<Frame>},
    {"panel", DrawLayer<Panel>},       {"ridges", DrawLayer<Ridges>},
    {"rings", DrawLayer<Rings>},       {"scales", DrawLayer<Scales>},
    {"knit", DrawLayer<Knit>},         {"veins", DrawLayer<Veins>},
    {"gradient", DrawLayer<Gradient>}, {"patches", DrawLayer<Patches>},
    {"tuft", DrawLayer<Tuft>},         {"drawing", DrawLayer<Drawing>},
    {"stripes", DrawLayer<Stripes>},
};

void Draw(const Recipe& recipe, Tile& tile, Paint color, int depth = 0) {
  if (!color.color) color = recipe.color;
  if (auto base = recipes.find(recipe.like); base != recipes.end() && depth < 8)
    Draw(base->second, tile, color, depth + 1);
  else if (!recipe.like.empty())
    recipe.file->Problem("no tile is named \"" + recipe.like + "\"");
  else
    tile.seed = std::accumulate(recipe.name.begin(), recipe.name.end(), 1u,
                                [](std::uint32_t h, char c) { return h * 31 + c; });
  for (const auto& node : recipe.layers.children()) {
    if (node.type() != pugi::node_element) continue;
    recipe.file->At(node);
    if (auto layer = layers.find(node.name()); layer != layers.end())
      layer->second(node, tile, color, *recipe.file);
    else
      recipe.file->Problem(std::string("unknown layer \"") + node.name() + "\"");
  }
}

/// Gives transparent pixels the colour of their neighbours, because texture filtering mixes it into
/// the visible edges.
void ColorHoles(std::array<engine::Pixel, Side * Side>& pixels) {
  for (int round = 0; round < Side; ++round) {
    auto before = pixels;
    for (int i = 0; i < Side * Side; ++i) {
      if (before[i].a || before[i].r || before[i].g || before[i].b) continue;
      for (int step : {1, Side - 1, Side, Side * Side - Side}) {
        auto near = before[(i + step) % (Side * Side)];
        if (near.a || near.r || near.g || near.b) pixels[i] = {near.r, near.g, near.b, 0};
      }
    }
  }
}
}  // namespace

int main() {
  const std::string sources = "tools/tiles", target = "content/blocks/sheet.png";
  engine::Resources::Mount(sources);
  if (auto read = engine::Load<Palette>("palette")) palette = *read;

  std::deque<pugi::xml_document> documents;
  std::deque<engine::ReadContext> files;
  std::map<std::pair<int, int>, std::string> usedCells;
  for (const auto& [path, file] : engine::Resources::List("", ".xml")) {
    if (path == "palette") continue;
    std::string text = engine::Resources::ReadFile(file);
    auto& context = files.emplace_back(file, text);
    for (const auto& node : context.Parse(documents.emplace_back()).children("tile")) {
      Recipe recipe;
      engine::ReadAttributes(node, recipe, context);
      recipe.layers = node;
      recipe.file = &context;
      auto& name = usedCells[{int(recipe.at.x), int(recipe.at.y)}];
      if (!name.empty()) context.Problem("the place of \"" + name + "\" is taken again");
      name = recipe.name;
      if (!recipes.emplace(recipe.name, recipe).second) context.Problem("a second " + name);
    }
  }

  engine::Texture sheet(Side * Tiles, Side * Tiles, {0, 0, 0, 0});
  for (const auto& [name, recipe] : recipes) {
    Tile tile;
    Draw(recipe, tile, {});
    std::array<engine::Pixel, Side * Side> pixels;
    tile.ForEach([&](const Dot& dot, int x, int y) {
      pixels[y * Side + x] = ShadeOf(dot.color, dot.shade, dot.alpha);
    });
    ColorHoles(pixels);
    for (int i = 0; i < Side * Side; ++i)
      sheet.Set(int(recipe.at.x) * Side + i % Side, int(recipe.at.y) * Side + i / Side, pixels[i]);
  }
  int problems = 0;
  for (const auto& file : files) problems += file.Problems();
  std::ofstream out(target, std::ios::binary);
  out << sheet.ToPng();
  if (!out.flush()) return std::cerr << target << " can't be written\n", 1;
  std::cout << recipes.size() << " tiles\n";
  return problems ? 1 : 0;
}
