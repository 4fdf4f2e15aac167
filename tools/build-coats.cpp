// Paints the creatures' coats, content/mobs/<name>/coat.png, from the texts in tools/coats/. Run
// build/everyday/tools/build-coats in the game's folder after changing one, or a model's boxes.
//
//   <coat mob="Cow">
//     <box model="body" color="white 0.8" spots="walnut 0.4" part="0.4" grain="Fur"/>
//     <box model="head" color="white 0.8"> <side is="Front" rows="...... .no... .nn..."/> </box>
//   </coat>
//
// The <box> elements belong to the boxes of the model's file, in the same order. A colour is a name
// from the palette and a brightness. A side's rows begin at its top. A row that covers only the
// left half is mirrored on the right half, and a drawing for "Left, Right" is mirrored on the right
// side. The letters are defined at the top of each file.
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

#include "engine/graphics/model.h"
#include "palette.h"

using engine::Side, engine::vec2, engine::vec3, engine::vec4;

struct CoatColor {
  Paint color;
  float shade = 0.6f;
};
template <>
struct engine::Value<CoatColor> {
  static bool Read(std::string_view text, CoatColor& out, ReadContext& from) {
    const auto space = std::min(text.find(' '), text.size());
    double shade = out.shade;
    if (space < text.size() && !ReadNumber(text.substr(space + 1), shade)) return false;
    out.shade = static_cast<float>(shade);
    return Value<Paint>::Read(text.substr(0, space), out.color, from);
  }
};

namespace {
enum class Grain { Smooth, Fur, Wool, Feathers, Scales };
DESCRIBE_ENUM(Grain, Smooth, Fur, Wool, Feathers, Scales)

struct CoatSide {
  std::vector<Side> is;
  std::string rows;
  DESCRIBE(CoatSide, void, is, rows)
};
struct CoatBox {
  std::string model;
  CoatColor color, spots, belly, top;
  float part = 0.4f;                           // the fraction of the coat that is covered by spots
  float spotSize = 0.3f;                       // units
  float bellyHeight = 0.3f, topHeight = 0.3f;  // fractions of the box's height
  float glow = 0;                              // 0..1, see lit-glowing.glsl
  Grain grain = Grain::Fur;
  std::vector<CoatSide> side;
  DESCRIBE(CoatBox, void, model, color, spots, belly, top, part, spotSize, bellyHeight, topHeight,
           glow, grain, side)
  REQUIRED(model, color)
};
struct CoatLetter {
  std::string is;
  CoatColor color;
  float glow = 0;
  DESCRIBE(CoatLetter, void, is, color, glow)
};
struct Coat {
  std::string mob;
  std::vector<CoatBox> box;
  DESCRIBE(Coat, void, mob, box)
};
struct Coats : engine::DataRecord {
  std::vector<CoatLetter> letter;
  std::vector<Coat> coat;
  DESCRIBE(Coats, void, letter, coat)
};

/// The boxes of a creature's model. Its texture isn't loaded, because this program creates it.
struct Shape {
  std::string texture;
  std::vector<engine::ModelBox> box;
  DESCRIBE(Shape, void, texture, box)
};

float Random(int x, int y, int z) {
  std::uint32_t n = x * 0x8DA6B343u ^ y * 0xD8163841u ^ z * 0xCB1AB31Fu;
  n = (n ^ n >> 15) * 0x2C1B3C6Du;
  n = (n ^ n >> 12) * 0x297A2D39u;
  return float((n ^ n >> 15) & 0xFFFF) / 0xFFFF;
}

/// Returns smooth 3D noise from 0 to 1, so that spots continue across the edges of a box.
float Patches(vec3 p) {
  const vec3 cell = glm::floor(p), t = glm::smoothstep(vec3(0), vec3(1), p - cell);
  float sum = 0;
  for (int i = 0; i < 8; ++i) {
    const vec3 corner(i & 1, i >> 1 & 1, i >> 2);
    const vec3 weight = glm::mix(vec3(1) - t, t, corner), at = cell + corner;
    sum += weight.x * weight.y * weight.z * Random(int(at.x), int(at.y), int(at.z));
  }
  return sum;
}

/// Returns how much the coat's grain brightens a pixel.
float GrainAt(Grain grain, int x, int y) {
  const float dot = Random(x, y, 1) - 0.5f;
  switch (grain) {
    case Grain::Smooth:
      return dot * 0.05f;
    case Grain::Fur:
      return (Random(x, y / 3, 2) - 0.5f) * 0.14f + dot * 0.04f;
    case Grain::Wool: {  // curls, each with its own shadow
      const int column = (x + y / 3 % 2 * 2) / 4, row = (y + column % 2) / 3;
      const bool below = (y + column % 2) % 3 == 0;
      return (below ? -0.13f : 0.04f) + (Random(column, row, 3) - 0.5f) * 0.2f;
    }
    case Grain::Feathers:
    case Grain::Scales: {
      const int row = y / 3, along = (x + row % 2 * 2) % 4;
      const bool edge = y % 3 == 0 ? along != 0 : y % 3 == 1 && along == 0;
      return (edge ? grain == Grain::Scales ? -0.2f : -0.1f : 0.03f) + dot * 0.06f;
    }
  }
  return 0;
}

/// Converts a position in the picture of a side to a position on the box, both from -1 to 1 along
/// each axis. `at` points to the right and up, as seen from outside.
vec3 PositionOnBox(Side side, vec2 at) {
  switch (side) {
    case Side::Left:
      return {-1, at.y, -at.x};
    case Side::Right:
      return {1, at.y, at.x};
    case Side::Bottom:
      return {-at.x, -1, at.y};
    case Side::Top:
      return {-at.x, 1, -at.y};
    case Side::Back:
      return {at.x, at.y, -1};
    case Side::Front:
      return {-at.x, at.y, 1};
  }
  return vec3(0);
}

class Painter {
 public:
  Painter(const Coats& coats, engine::Texture& picture, std::string where)
      : picture_(picture), where_(std::move(where)) {
    for (const auto& letter : coats.letter) letters_[letter.is.at(0)] = letter;
  }

  void Paint(const CoatBox& coat, const engine::ModelBox& box) {
    for (Side side : {Side::Left, Side::Right, Side::Bottom, Side::Top, Side::Back, Side::Front})
      PaintSide(coat, box, side);
  }

 private:
  void PaintSide(const CoatBox& coat, const engine::ModelBox& box, Side side) {
    const vec4 area = engine::PictureInNet(box.net, box.pixels, side);
    const int width = int(area.z), high = int(area.w);
    std::vector<std::string> rows;
    bool flipped = false;  // true for the right side if the drawing is for both sides
    for (const auto& drawn : coat.side)
      if (std::ranges::find(drawn.is, side) != drawn.is.end()) {
        flipped = side == Side::Right && std::ranges::find(drawn.is, Side::Left) != drawn.is.end();
        std::istringstream words(drawn.rows);
        for (std::string row; words >> row;) rows.push_back(row);
      }
    for (int y = 0; y < high; ++y)
      for (int x = 0; x < width; ++x) {
        const vec3 p = PositionOnBox(side, (vec2(x, y) + 0.5f) / vec2(width, high) * 2.0f - 1.0f);
        CoatColor color = coat.color;
        float height = p.y * 0.5f + 0.5f;
        const float ragged = height + (Random(x / 2, int(side), 5) - 0.5f) * 0.14f;
        if (coat.spots.color.color &&
            Patches((box.at + p * box.size * 0.5f) / coat.spotSize + 40.0f) < coat.part)
          color = coat.spots;
        if (coat.belly.color.color && ragged < coat.bellyHeight) color = coat.belly;
        if (coat.top.color.color && ragged > 1 - coat.topHeight) color = coat.top;
        float glow = coat.glow;
        float shade = color.shade + GrainAt(coat.grain, int(area.x) + x, int(area.y) + y) +
                      (height - 0.6f) * 0.14f;
        const int row = high - 1 - y;
        if (row < int(rows.size())) {
          const int drawnX = flipped ? width - 1 - x : x, length = int(rows[row].size()),
                    column = drawnX < length ? drawnX : width - 1 - drawnX;
          const char letter = column < length ? rows[row][column] : '.';
          if (letter != '.') {
            if (!letters_.contains(letter))
              throw std::runtime_error(where_ + ": no colour for the letter " + letter);
            color = letters_[letter].color;
            shade = color.shade;
            glow = letters_[letter].glow;
          }
        }
        picture_.Set(int(area.x) + x, int(area.y) + y, ShadeOf(color.color.color, shade, 1 - glow));
      }
  }

  engine::Texture& picture_;
  std::string where_;
  std::map<char, CoatLetter> letters_;
};

void Draw(const Coats& coats, const Coat& coat) {
  constexpr int Size = 128;
  const std::string folder = "content/mobs/" + coat.mob + "/";
  engine::Texture picture(Size, Size, {0, 0, 0, 0});
  Painter painter(coats, picture, coat.mob);
  std::map<std::string, std::vector<engine::ModelBox>> models;
  std::map<std::string, std::size_t> painted;
  for (const auto& box : coat.box) {
    auto& boxes = models[box.model];
    if (boxes.empty())
      if (auto model = engine::ReadDataRecord<Shape>(folder + box.model + ".model"))
        boxes = model->box;
    const std::size_t number = painted[box.model]++;
    if (number >= boxes.size())
      throw std::runtime_error(folder + box.model + ".model has too few boxes");
    painter.Paint(box, boxes[number]);
  }
  std::ofstream out(folder + "coat.png", std::ios::binary);
  out << picture.ToPng();
  if (!out.flush()) throw std::runtime_error(folder + "coat.png can't be written");
}
}  // namespace

int main() try {
  engine::Resources::Mount("tools");
  if (auto read = engine::Load<Palette>("tiles/palette")) palette = *read;
  for (const auto& [path, file] : engine::Resources::List("coats", ".xml")) {
    auto coats = engine::Load<Coats>(path);
    if (!coats) return 1;
    for (const Coat& coat : coats->coat) Draw(*coats, coat);
    std::cout << path << ": " << coats->coat.size() << " coats\n";
  }
} catch (const std::exception& problem) {
  std::cerr << problem.what() << '\n';
  return 1;
}
