// Draws the skins of people, content/skins/, from the texts in tools/skins/, and the texture of all
// accessories, content/accessories/cloth.png. Run build/everyday/tools/build-skins in the game's
// folder after changing one.
//
//   <piece name="shorts"> <legs> A A A A A S S S S S k k </legs> </piece>
//   <skin name="runner" wears="face, shorts" S="peach" A="red 0.6"/>
//
// A skin's pieces are painted one over the other, and then the elements inside the skin itself.
// Each element paints a box of the body. Each word in it is a row of pixels, from the top, and is
// repeated until the row is full. Without a `side` the rows run around the box: right, front, left,
// back. A letter stands for a colour of the palette with an optional brightness. Each skin defines
// the capital letters, and all skins share the small ones. A dot leaves the pixel as it is, and a
// dash makes it transparent. S is bare skin, which the game can show in another colour
// (SkinList::BareSkinAlpha).
#include <array>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <sstream>

#include "engine/graphics/model.h"
#include "palette.h"
#include "player/looks/skin_list.h"

using engine::Side, engine::vec2, engine::vec3, engine::vec4;

namespace {
constexpr int Size = 64;

struct Ink {
  Paint color{};
  float shade = 0.55f;
  bool isBareSkin = false;
};
using Inks = std::map<char, Ink>;

/// The position of a box's unfolded sides in the texture. It must match the models in
/// content/people/.
struct Box {
  vec2 net;
  vec3 pixels;
  std::optional<vec2> mirrored;  // the net of the same box on the other side of the body
};
const std::map<std::string, std::vector<Box>> boxes{
    {"head", {{{0, 48}, {8, 8, 8}, {}}}},
    {"hat", {{{32, 48}, {8, 8, 8}, {}}}},  // lies around the head
    {"hair", {{{0, 48}, {8, 8, 8}, {}}, {{32, 48}, {8, 8, 8}, {}}}},
    {"crest", {{{0, 16}, {8, 4, 8}, {}}}},  // stands on the head
    {"ears", {{{0, 0}, {3, 3, 1}, {}}}},
    {"body", {{{16, 32}, {8, 12, 4}, {}}}},
    {"pack", {{{32, 16}, {6, 8, 3}, {}}}},  // hangs on the back
    {"arms", {{{40, 32}, {4, 12, 4}, vec2(32, 0)}}},
    {"legs", {{{0, 32}, {4, 12, 4}, vec2(16, 0)}}},
    {"skirt", {{{48, 0}, {5, 5, 3}, {}}}},
};

class SkinPicture {
 public:
  explicit SkinPicture(const std::string& name) {
    for (char c : name) seed_ = seed_ * 31 + static_cast<unsigned char>(c);
  }

  /// Paints a pixel of a side, and the mirrored pixel of the box on the other side of the body. `x`
  /// counts from the left as seen from outside, `row` from the top. Without `ink` the pixel becomes
  /// transparent.
  void Put(const Box& box, Side side, int x, int row, const std::optional<Ink>& ink) {
    Put(box.net, box.pixels, side, x, row, ink);
    if (!box.mirrored) return;
    Side twin = side == Side::Left ? Side::Right : side == Side::Right ? Side::Left : side;
    int wide = static_cast<int>(engine::PictureInNet(box.net, box.pixels, side).z);
    Put(*box.mirrored, box.pixels, twin, wide - 1 - x, row, ink);
  }

  /// Returns how much the cloth's grain brightens a pixel.
  static float Grain(int x, int y, std::uint32_t seed) {
    std::uint32_t grain = (x * 0x8DA6B343u ^ y / 2 * 0xD8163841u ^ seed) * 0x2C1B3C6Du;
    return ((grain >> 16) % 3 - 1.0f) * 0.05f;
  }

  /// Returns the finished texture, with grain, and with light on upper edges.
  engine::Texture Picture() const {
    engine::Texture picture(Size, Size, {0, 0, 0, 0});
    for (int y = 0; y < Size; ++y)
      for (int x = 0; x < Size; ++x) {
        const auto& dot = dots_[y][x];
        if (!dot) continue;
        auto differs = [&](int dy) {
          int other = y + dy;
          return other < 0 || other >= Size || !dots_[other][x] ||
                 dots_[other][x]->color.color != dot->color.color;
        };
        float shade = dot->shade + Grain(x, y, seed_);
        shade += differs(1) ? 0.07f : differs(-1) ? -0.08f : 0;
        engine::Pixel pixel = ShadeOf(dot->color.color, shade);
        if (dot->isBareSkin) pixel.a = SkinList::BareSkinAlpha;
        picture.Set(x, y, pixel);
      }
    return picture;
  }

 private:
  void Put(vec2 net, vec3 pixels, Side side, int x, int row, const std::optional<Ink>& ink) {
    vec4 area = engine::PictureInNet(net, pixels, side);
    if (x < 0 || row < 0 || x >= area.z || row >= area.w) return;
    dots_[int(area.y + area.w) - 1 - row][int(area.x) + x] = ink;
  }

  std::array<std::array<std::optional<Ink>, Size>, Size> dots_;
  std::uint32_t seed_ = 1;
};

Inks ReadInks(const pugi::xml_node& node, Inks inks, engine::ReadContext& from) {
  for (const auto& attribute : node.attributes()) {
    std::string name = attribute.name(), value = attribute.value();
    if (name.size() != 1) continue;
    auto space = value.find(' ');
    Ink& ink = inks[name[0]] = {.isBareSkin = name == "S"};
    engine::ReadAttribute(name, value.substr(0, space), ink.color, from);
    if (space != value.npos) engine::ReadAttribute(name, value.substr(space + 1), ink.shade, from);
  }
  return inks;
}

void PaintBox(const pugi::xml_node& node, const Inks& inks, SkinPicture& skin,
              engine::ReadContext& from) {
  from.At(node);
  auto found = boxes.find(node.name());
  if (found == boxes.end()) return from.Problem(std::string("no part is named ") + node.name());
  std::vector<Side> sides{Side::Right, Side::Front, Side::Left, Side::Back};
  bool all = !node.attribute("side");
  if (!all) engine::ReadAttribute("side", node.attribute("side").value(), sides, from);
  std::vector<std::string> rows;
  std::istringstream words(node.child_value());
  for (std::string row; words >> row;) rows.push_back(row);

  for (const Box& box : found->second) {
    auto put = [&](Side side, int x, int row, char letter) {
      if (letter == '.') return;
      auto ink = inks.find(letter);
      if (letter == '-')
        skin.Put(box, side, x, row, {});
      else if (ink != inks.end())
        skin.Put(box, side, x, row, ink->second);
      else
        from.Problem(std::string("no colour for the letter ") + letter);
    };
    auto cover = [&](Side side, char letter) {
      vec4 area = engine::PictureInNet(box.net, box.pixels, side);
      for (int row = 0; row < area.w; ++row)
        for (int x = 0; x < area.z; ++x) put(side, x, row, letter);
    };
    for (int row = 0; row < int(rows.size()); ++row) {
      int start = 0;
      for (Side side : sides) {
        int wide = int(engine::PictureInNet(box.net, box.pixels, side).z);
        for (int x = 0; x < wide; ++x) put(side, x, row, rows[row][(start + x) % rows[row].size()]);
        start += wide;
      }
    }
    if (!all || rows.empty()) continue;
    cover(Side::Top, rows[0][0]);
    if (int(rows.size()) >= box.pixels.y) cover(Side::Bottom, rows.back()[0]);
  }
}

/// Draws the texture of accessories. It has a column for each colour of the palette, with a tile
/// for each of the colour's shades.
engine::Texture Cloth() {
  constexpr int Tile = 16, Tiles = 32;  // pixels per tile; tiles per row
  engine::Texture picture(Tile * Tiles, Tile * Tiles, {0, 0, 0, 0});
  for (int column = 0; column < std::ssize(palette.color); ++column) {
    const PaletteColor& color = palette.color[column];
    const int shades = static_cast<int>(color.shades.size());
    for (int y = 0; y < shades * Tile; ++y)
      for (int x = 0; x < Tile; ++x)
        picture.Set(
            column * Tile + x, y,
            ShadeOf(&color, (y / Tile) / float(shades - 1) + 2 * SkinPicture::Grain(x, y, column)));
  }
  return picture;
}

bool Write(const engine::Texture& picture, const std::string& file) {
  std::ofstream out(file, std::ios::binary);
  out << picture.ToPng();
  if (!out.flush()) std::cerr << file << " can't be written\n";
  return out.good();
}
}  // namespace

int main() {
  engine::Resources::Mount("tools");
  if (auto read = engine::Load<Palette>("tiles/palette")) palette = *read;
  const std::string file = "tools/skins/people.xml", text = engine::Resources::ReadFile(file);
  engine::ReadContext from(file, text);
  pugi::xml_document document;
  pugi::xml_node all = from.Parse(document);
  Inks common = ReadInks(all, {}, from);

  int count = 0;
  for (const auto& node : all.children("skin")) {
    std::string name = node.attribute("name").value();
    Inks inks = ReadInks(node, common, from);
    SkinPicture skin(name);
    for (auto worn : engine::SplitList(node.attribute("wears").value())) {
      auto piece = all.find_child_by_attribute("piece", "name", std::string(worn).c_str());
      from.At(node);
      if (!piece) from.Problem("no piece is named \"" + std::string(worn) + "\"");
      for (const auto& box : piece.children()) PaintBox(box, inks, skin, from);
    }
    for (const auto& box : node.children()) PaintBox(box, inks, skin, from);
    if (!Write(skin.Picture(), "content/skins/" + name + ".png")) return 1;
    ++count;
  }
  if (!Write(Cloth(), "content/accessories/cloth.png")) return 1;
  std::cout << count << " skins\n";
  return from.Problems() ? 1 : 0;
}
