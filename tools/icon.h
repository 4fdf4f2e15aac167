// The colours of the UI, and classes that draw and save its pictures.
#pragma once

#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/core/log.h"
#include "shapes.h"

namespace shapes {

constexpr float Scale = 2;  // pixels per unit

constexpr Color Hex(unsigned rgb, float alpha = 1) {
  return {(rgb >> 16) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
}
// The palette. All other colours are mixed from these.
constexpr Color Ink = Hex(0x2A3560), White = Hex(0xFFFFFF), Cream = Hex(0xFFF6E0),
                Grey = Hex(0xB9C6D8), Red = Hex(0xF4584E), Orange = Hex(0xFF9A3C),
                Yellow = Hex(0xFFCF3F), Green = Hex(0x5CCB4A), Blue = Hex(0x3FA9F5),
                Purple = Hex(0xA06CF0), Brown = Hex(0xB5713C), Skin = Hex(0xFFD2A6);

inline Color Lighter(Color c, float by) { return Picture::Mixed(c, White, by); }
inline Color Darker(Color c, float by) { return Picture::Mixed(c, Ink, by); }
inline Color Clear(Color c, float alpha) { return {c.r, c.g, c.b, alpha}; }

inline std::filesystem::path folder;  // the existing folder in which pictures are saved

/// Saves a picture and its .sprite file. `border` is the width of the edges that keep their size
/// when the picture is stretched: left, bottom, right and top, in units.
inline void Save(const std::string& name, const Picture& picture,
                 engine::vec4 border = engine::vec4(0)) {
  std::ofstream image(folder / (name + ".png"), std::ios::binary),
      text(folder / (name + ".sprite"));
  image << picture.ToTexture().ToPng();
  text << "<Sprite smooth=\"true\" pixelsPerUnit=\"" << 100 * Scale << '"';
  if (border != engine::vec4(0)) {
    border *= Scale;
    text << engine::Join(" border=\"", border.x, " ", border.y, " ", border.z, " ", border.w, "\"");
  }
  text << "/>\n";
  if (image.flush() && text.flush()) return;
  std::cerr << (folder / name).string() << " can't be written: run this in the game's folder\n";
  std::exit(1);
}

/// A picture with the origin in the middle. It is saved when the object is destroyed. Each part has
/// its own outline, and covers the parts before it.
class Drawing {
 public:
  explicit Drawing(std::string name, float width = 64)
      : name_(std::move(name)), picture_({vec2(-width / 2), vec2(width / 2)}, Scale, Ink) {}
  ~Drawing() { Save(name_, picture_); }

  Drawing& Part(const Shape& shape, Color color) {
    picture_.Fill(shape.Grown(3), Ink);
    picture_.Fill(shape, color);
    picture_.Fill(shape - shape.Moved({0, 3.5f}), Darker(color, 0.16f));
    return *this;
  }
  /// Draws a detail without an outline.
  Drawing& Mark(const Shape& shape, Color color = Ink) {
    picture_.Fill(shape, color);
    return *this;
  }

 private:
  std::string name_;
  Picture picture_;
};

/// Registers a function that draws the UI pictures of one feature. Each file in tools/icons/ has
/// one.
///
///   static const shapes::IconSet bees([] { Icon("hive").Part(Circle({0, 0}, 20), Yellow); });
struct IconSet {
  explicit IconSet(void (*draw)()) { All().push_back(draw); }
  static std::vector<void (*)()>& All() {
    static std::vector<void (*)()> all;
    return all;
  }
};

/// A drawing in the folder icons/, 64 units wide.
struct Icon : Drawing {
  explicit Icon(const std::string& name) : Drawing("icons/" + name) {}
};

/// Returns a bold arrow head that points up.
inline Shape Chevron(float height) {
  return Line({{-16, height - 8}, {0, height + 7}, {16, height - 8}}, 12);
}

inline Shape Star(vec2 center, float radius, float round) {
  std::vector<vec2> points;
  for (int i = 0; i < 10; ++i) {
    float angle = glm::radians(36.0f * i), r = (i % 2 ? 0.52f : 1) * radius;
    points.push_back(center + r * vec2(std::sin(angle), std::cos(angle)));
  }
  return Polygon(points, round);
}

}  // namespace shapes
