// Draws the textures of the particle effects, content/effects/look/. Change a colour or a pixel
// here, then run build/everyday/tools/build-effects in the game's folder.
//
// Pictures that many effects share are white, and get their colour from the effect.
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>

#include "engine/core/resources.h"
#include "engine/core/values.h"
#include "engine/graphics/texture.h"

using namespace engine;

namespace {

// `name` becomes the file name without its ending, so two entries with the same name would
// overwrite each other's picture.
struct Picture {
  const char* name;
  // A space is a letter like the others: in "bubble" it stands for the faint blue inside. Letters
  // that are missing here stay transparent.
  std::map<char, const char*> colors;  // the colours of the letters in `rows`; a dot is transparent
  // Holds one letter per pixel, top row first. Rows must be at least as long as the first one,
  // which sets the width.
  const char* rows;
};

const Picture pictures[] = {
    {"puff",
     {{'o', "#FFFFFF"}, {'-', "#EDEFF5"}, {'=', "#D6DAE6"}, {':', "#C3C8D8"}},
     R"(
................
.....oooo.......
....oooooo.oo...
...ooooooooooo..
...oooooooooooo.
.oooooooooooooo.
ooooooooooooooo.
ooooooooooooooo-
oooooooooooooo--
ooooooooooooo--=
-ooooo-oooo---==
--ooo---oo---==.
==-----=---====.
.======:=====:..
..:==::.:==::...
................
)"},
    {"heart",
     {{'r', "#FF5C7A"}, {'l', "#FF8FA3"}, {'w', "#FFE3E8"}, {'d', "#D93A5E"}},
     R"(
................
................
..rrrr....rrrr..
.rllllr..rrrrrr.
rllwwllrrrrrrrrr
rlwwllrrrrrrrrrd
rllllrrrrrrrrrrd
rlllrrrrrrrrrrrd
rrrrrrrrrrrrrrdd
.rrrrrrrrrrrrdd.
..rrrrrrrrrrdd..
...rrrrrrrrdd...
....rrrrrrdd....
.....rrrrdd.....
......rrdd......
.......dd.......
)"},
    {"bubble",
     {{'o', "#F2FCFF"}, {'-', "#7CC8F5"}, {'.', "#FFFFFF00"}, {' ', "#A8DDFF50"}, {'w', "#FFFFFF"}},
     R"(
.....oooooo.....
...oo      oo...
..o          o..
.o   ww       o.
.o  ww        o.
o  ww          o
o  w           o
o              o
o              o
o              -
o             --
.o         w  -.
.o        ww --.
..o        ---..
...oo    ---....
.....oo---......
)"},
    {"star",
     {{'w', "#FFFFFF"}, {'l', "#FFD95C"}, {'s', "#FFC23880"}},
     R"(
.......s.......
.......l.......
.......l.......
......sls......
......lwl......
.....slwls.....
...sllwwwlls...
sllwwwwwwwwwlls
...sllwwwlls...
.....slwls.....
......lwl......
......sls......
.......l.......
.......l.......
.......s.......
)"},
    {"spark",
     {{'w', "#FFFFFF"}, {'l', "#FFFFFFB0"}},
     R"(
.lwl.
lwwwl
wwwww
lwwwl
.lwl.
)"},
};

std::shared_ptr<Texture> Draw(const Picture& picture) {
  std::vector<std::string> rows;
  std::istringstream lines(picture.rows);
  // The raw strings begin with a line break, which gives an empty first line. Without the check,
  // that line would become rows[0] and the width would be 0. A transparent row therefore has to be
  // written with dots.
  for (std::string row; std::getline(lines, row);)
    if (!row.empty()) rows.push_back(row);
  auto height = static_cast<int>(rows.size()), width = static_cast<int>(rows[0].size());
  auto texture = std::make_shared<Texture>(width, height, Pixel{255, 255, 255, 0});
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Texture rows count from the bottom, text rows from the top: with 16 rows, y = 0 reads
      // rows[15]. `at` throws if a row is too short.
      auto letter = picture.colors.find(rows[height - 1 - y].at(x));
      if (letter == picture.colors.end()) continue;
      Color color;
      ReadColor(letter->second, color);
      // The cast cuts off decimals, so 0.5 is added to round to the nearest byte: 127.99 becomes
      // 128, and 1.0 gives 255.
      auto byte = [](float value) { return static_cast<std::uint8_t>(value * 255 + 0.5f); };
      texture->Set(x, y, {byte(color.r), byte(color.g), byte(color.b), byte(color.a)});
    }
  return texture;
}

}  // namespace

int main() {
  for (const Picture& picture : pictures) {
    const std::string file = std::string("content/effects/look/") + picture.name + ".png";
    // Binary mode keeps the PNG's bytes from being changed as line ends on Windows. The stream
    // doesn't create missing folders.
    std::ofstream out(file, std::ios::binary);
    out << Draw(picture)->ToPng();
    // Flushing here brings out errors of opening and of writing, which the destructor would
    // swallow. Pictures written before a failure remain.
    if (!out.flush()) {
      std::cerr << file << " can't be written\n";
      return 1;
    }
  }
}
