// Draws the interface's pictures: buttons, panels and icons. Change a colour or a shape here, then
//
//   build/everyday/tools/build-ui content/widgets
#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/core/log.h"
#include "shapes.h"

using namespace shapes;
using engine::Join;
using engine::Rect;
using engine::vec4;

namespace {
// Shapes are drawn in units, and a picture gets twice as many pixels: the 72 units of a button
// become 144 pixels. Save writes the same factor into the sprite, so the two have to change
// together.
constexpr float Scale = 2;  // pixels a unit, for large screens

// Splits 0xRRGGBB into channels from 0 to 1: 0xF4584E gives 244 / 255, 88 / 255 and 78 / 255. The
// shift binds tighter than the &, so green is (rgb >> 8) & 255. Red isn't masked, so rgb must not
// exceed 0xFFFFFF.
constexpr Color Hex(unsigned rgb, float alpha = 1) {
  return {(rgb >> 16) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
}
/// The palette. Everything is mixed from these.
constexpr Color Ink = Hex(0x2A3560), White = Hex(0xFFFFFF), Cream = Hex(0xFFF6E0),
                Grey = Hex(0xB9C6D8), Red = Hex(0xF4584E), Orange = Hex(0xFF9A3C),
                Yellow = Hex(0xFFCF3F), Green = Hex(0x5CCB4A), Blue = Hex(0x3FA9F5),
                Purple = Hex(0xA06CF0), Brown = Hex(0xB5713C), Skin = Hex(0xFFD2A6);

Color Lighter(Color c, float by) { return Picture::Mixed(c, White, by); }
// Shades are mixed with Ink rather than with black, so that they keep the tone of the outlines.
Color Darker(Color c, float by) { return Picture::Mixed(c, Ink, by); }
// Replaces the alpha and keeps the colour's own channels.
Color Clear(Color c, float alpha) { return {c.r, c.g, c.b, alpha}; }

// Set by main before anything is drawn, because Save and Icons build their paths from it.
std::filesystem::path folder;

/// `border`: left, bottom, right and top, in units, that keep their size when it is stretched.
void Save(const std::string& name, const Picture& picture, vec4 border = vec4(0)) {
  // The name may hold a subfolder, such as icons/play. A stream creates files but no folders, so
  // the folder has to exist by now.
  std::ofstream(folder / (name + ".png"), std::ios::binary) << picture.ToTexture().ToPng();
  std::ofstream text(folder / (name + ".sprite"));
  // The picture has Scale pixels a unit, so multiplying here too cancels it out: a unit stays a
  // hundredth of the sprite's own unit whatever Scale is. A button is 144 pixels at 200 a unit,
  // thus 0.72.
  text << "<Sprite smooth=\"true\" pixelsPerUnit=\"" << 100 * Scale << '"';
  // Without a border the attribute is left out. That is the case for the knob, the toggles, the
  // action button and the icons.
  if (border != vec4(0)) {
    // The sprite's border is written in pixels: the button's 26, 32, 26 and 28 units become 52,
    // 64, 52 and 56.
    border *= Scale;
    text << Join(" border=\"", border.x, " ", border.y, " ", border.z, " ", border.w, "\"");
  }
  text << "/>\n";
}

// ---- Parts of widgets -----------------------------------------------------------------------

/// A thick key with a lit face.
void Button(const std::string& name, Color color) {
  // The key is built from layers, each painted over the last: a dark outline, the side of the key,
  // and the face. The face starts `lip` units higher than the side, at 10 instead of 3, which
  // leaves a strip of the side visible below it. The y axis points up.
  constexpr float size = 72, lip = 7, radius = 22;
  Picture picture({{0, 0}, {size, size}}, Scale, Darker(color, 0.45f));
  Shape whole = Box({1, 1}, {size - 1, size - 1}, radius);
  picture.Fill(whole, Darker(color, 0.45f));
  // Two units further in than the outline, with a radius two units smaller, so that the corners
  // run parallel.
  picture.Fill(Box({3, 3}, {size - 3, size - 3}, radius - 2), Darker(color, 0.2f));
  Shape face = Box({3, 3 + lip}, {size - 3, size - 3}, radius - 2);
  picture.Fill(face, Lighter(color, 0.16f), color);
  // A shape minus itself moved down leaves a thin strip along its upper edge, here 2.5 units high.
  // The other widgets and the icons use the same trick; moving the copy up leaves the lower edge
  // instead.
  picture.Fill(face - face.Moved({0, -2.5f}), Lighter(color, 0.55f));
  // The borders have to contain the round corners. At the bottom the face's corner ends at 10 + 20
  // = 30, within 32; at the top the highlight's ends 3 + 20 + 2.5 = 25.5 from the edge, within 28.
  // A middle of 20 by 12 units is left to stretch.
  Save(name, picture, {26, 32, 26, 28});
}

// The inner box lies 3 units further in than the outer one, which shows as a rim of `edge` of that
// width. The corner ends at radius + 1, inside the border of radius + 4. A radius of 32 or more
// would leave no middle to stretch.
void Panel(const std::string& name, Color top, Color bottom, Color edge, float radius) {
  constexpr float size = 72;
  Picture picture({{0, 0}, {size, size}}, Scale, edge);
  picture.Fill(Box({1, 1}, {size - 1, size - 1}, radius), edge);
  picture.Fill(Box({4, 4}, {size - 4, size - 4}, radius - 3), top, bottom);
  Save(name, picture, vec4(radius + 4));
}

/// A groove that something lies in.
void Groove(const std::string& name, vec2 size, float radius, Color color) {
  Picture picture({{0, 0}, size}, Scale, Darker(color, 0.4f));
  Shape whole = Box(vec2(1), size - 1.0f, radius);
  picture.Fill(whole, Darker(color, 0.4f));
  Shape ground = Box(vec2(3), size - 3.0f, radius - 2);
  picture.Fill(ground, color);
  // The strip along the upper edge is darker here, where the button's is lighter: a shadow that
  // falls into the groove makes it look sunken.
  picture.Fill(ground - ground.Moved({0, -3}), Darker(color, 0.2f));
  // The border is held to one unit less than half the size, so that at least 2 units remain to
  // stretch. The slider's track, 48 by 22 with radius 10, gets min(12, 23, 10) = 10, which leaves
  // 2 of its 22 units.
  Save(name, picture, vec4(std::min({radius + 2, size.x / 2 - 1, size.y / 2 - 1})));
}

/// What fills a groove.
void Bar(const std::string& name, vec2 size, Color color) {
  // Half the shorter side makes the ends half circles, whether the bar lies or stands: 8 for 32 by
  // 16, and 7 for 14 by 40.
  float radius = std::min(size.x, size.y) / 2;
  Picture picture({{0, 0}, size}, Scale, Darker(color, 0.2f));
  Shape whole = Box(vec2(0.5f), size - 0.5f, radius - 0.5f);
  picture.Fill(whole, Lighter(color, 0.15f), color);
  picture.Fill(whole - whole.Moved({0, 3}), Darker(color, 0.15f));
  // One unit less than half the shorter side, so that 2 units are left to stretch across the bar.
  Save(name, picture, vec4(radius - 1));
}

void Knob(const std::string& name, float size, Color color) {
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  vec2 middle(size / 2);
  // A translucent shadow, one unit lower than the knob. It has to come first, as the knob is
  // painted over it.
  picture.Fill(Circle(middle - vec2(0, 1), size / 2 - 3), Clear(Ink, 0.35f), Clear(Ink, 0.35f), 3);
  picture.Fill(Circle(middle, size / 2 - 3), Darker(color, 0.35f));
  // The face is 2.5 units smaller than the circle beneath, which stays visible as a rim.
  Shape face = Circle(middle, size / 2 - 5.5f);
  picture.Fill(face, Lighter(color, 0.4f), color);
  picture.Fill(face - face.Moved({0, 3}), Darker(color, 0.1f));
  Save(name, picture);
}

void Toggle(const std::string& name, bool on) {
  Picture picture({{0, 0}, {80, 46}}, Scale, Ink);
  Color color = on ? Green : Grey;
  picture.Fill(Box({2, 3}, {78, 43}, 20), Darker(color, 0.45f));
  Shape ground = Box({5, 6}, {75, 40}, 17);
  picture.Fill(ground, color);
  picture.Fill(ground - ground.Moved({0, -3}), Darker(color, 0.15f));
  // Both positions are 16 units from the middle at 40, so the knob's rim, with radius 18, keeps 4
  // units to the outline's end on either side: 78 - 74 when on, 6 - 2 when off.
  vec2 middle{on ? 56 : 24, 23};
  picture.Fill(Circle(middle, 18), Darker(color, 0.45f));
  picture.Fill(Circle(middle, 15), White);
  picture.Fill(Circle(middle, 15) - Circle(middle + vec2(0, 3), 15), Hex(0xDDE5F0));
  Save(name, picture);
}

/// A round key that lies over the world and lets it shine through.
void ActionButton(const std::string& name, Color color) {
  constexpr float size = 104;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  vec2 middle(size / 2);
  picture.Fill(Circle(middle, 49), Clear(Ink, 0.45f));
  picture.Fill(Circle(middle, 46), Clear(Lighter(color, 0.25f), 0.6f), Clear(color, 0.6f));
  // The smaller circle is cut out, which leaves a ring 3.5 units wide and doesn't cover the
  // translucent face within.
  picture.Fill(Circle(middle, 46) - Circle(middle, 42.5f), Clear(White, 0.85f));
  Save(name, picture);
}

/// Holds a thing over the world: the square sister of the action button.
void Slot(const std::string& name, Color color) {
  constexpr float size = 104;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  // The margins of 3 and 6 units, the colours and the ring of 3.5 equal those of ActionButton,
  // where they follow from 52 - 49, 52 - 46 and 46 - 42.5. Change them in both, or the two no
  // longer match.
  picture.Fill(Box(vec2(3), vec2(size - 3), 26), Clear(Ink, 0.45f));
  Shape face = Box(vec2(6), vec2(size - 6), 23);
  picture.Fill(face, Clear(Lighter(color, 0.25f), 0.6f), Clear(color, 0.6f));
  picture.Fill(face - face.Grown(-3.5f), Clear(White, 0.85f));
  // The corners end 29 units from the edge, 3 + 26 outside and 6 + 23 inside, so a border of 32
  // contains them and leaves 40 units to stretch.
  Save(name, picture, vec4(32));
}

/// A key of the keyboard, for a letter.
void KeyCap(const std::string& name) {
  constexpr float size = 40;
  Picture picture({vec2(0), vec2(size)}, Scale, Ink);
  picture.Fill(Box({1, 1}, {size - 1, size - 1}, 11), Ink);
  picture.Fill(Box({3.5f, 3.5f}, {size - 3.5f, size - 3.5f}, 8.5f), Hex(0xB4C2D8));
  // Starts 5 units above the layer beneath, which shows there as the front of the key. The bottom
  // border is larger than the others for that reason.
  picture.Fill(Box({3.5f, 8.5f}, {size - 3.5f, size - 3.5f}, 8.5f), White, Hex(0xEDF3FB));
  Save(name, picture, vec4(14, 16, 14, 14));
}

void Widgets() {
  // The first entry spells out std::pair, and the list takes its type from it. An entry that is
  // put before it has to do the same, since bare braces have no type.
  for (auto [name, color] : {std::pair{"green", Green},
                             {"blue", Blue},
                             {"yellow", Yellow},
                             {"orange", Orange},
                             {"red", Red},
                             {"purple", Purple},
                             {"white", Hex(0xF4F8FF)}})
    Button(Join("button-", name), color);
  Panel("panel", White, Hex(0xE8F1FC), Hex(0x9DB8DC), 22);
  Panel("panel-cream", Cream, Hex(0xFFEBC4), Hex(0xDDA766), 22);
  Panel("panel-dark", Clear(Ink, 0.78f), Clear(Ink, 0.78f), Clear(Ink, 0.78f), 18);
  Groove("input", {72, 52}, 14, White);
  // A groove's ground lies 3 units within its edge, and the bars are exactly that thick: 22 - 6 =
  // 16 for the slider, 20 - 6 = 14 for the scrollbar and 34 - 6 = 28 for the progress bar. The
  // radii agree as well, so change a groove and its bar together.
  Groove("slider-track", {48, 22}, 10, Hex(0xD3DEED));
  Bar("slider-fill", {32, 16}, Blue);
  Knob("slider-handle", 46, White);
  Toggle("toggle-off", false);
  Toggle("toggle-on", true);
  Groove("scrollbar-track", {20, 48}, 9, Hex(0xD3DEED));
  Bar("scrollbar-handle", {14, 40}, Hex(0x8FA6C9));
  Groove("progress-track", {56, 34}, 16, Hex(0x5A6B95));
  Bar("progress-fill", {44, 28}, Green);
  ActionButton("action", Hex(0x7FA8D8));
  Slot("slot", Hex(0x7FA8D8));
  KeyCap("key-cap");
}

// ---- Icons ----------------------------------------------------------------------------------

/// 64 units wide, with the origin in the middle. Every part has an outline of its own and lies over
/// the parts before it.
class Icon {
 public:
  Icon(std::string name) : name_(std::move(name)) {}
  // Saving happens here, so a statement such as Icon("play").Part(...) writes its files when the
  // temporary dies at the semicolon. A copy of an icon would save itself too, which is why Part
  // and Mark return a reference.
  ~Icon() { Save("icons/" + name_, picture_); }

  // Paints the outline, the part and a shadow along its lower edge. The outline adds 3 units, so a
  // shape that reaches further than 29 units from the middle has its outline cut off by the
  // picture's edge. Turn a shape before passing it: the shadow is then still at the bottom.
  Icon& Part(const Shape& shape, Color color) {
    picture_.Fill(shape.Grown(3), Ink);
    picture_.Fill(shape, color);
    picture_.Fill(shape - shape.Moved({0, 3.5f}), Darker(color, 0.16f));
    return *this;
  }
  /// A detail on a part.
  Icon& Mark(const Shape& shape, Color color = Ink) {
    // There is no outline and no shadow, and nothing confines the mark to the part below it. The
    // caller has to choose a shape that fits, or intersect it with the part as the mouse icons do.
    picture_.Fill(shape, color);
    return *this;
  }

 private:
  std::string name_;
  Picture picture_{{vec2(-32), vec2(32)}, Scale, Ink};
};

// Goes clockwise from the top in steps of 36 degrees; even points are tips and odd ones lie at
// 0.52 of the radius. Sine for x and cosine for y make angle 0 point up. With center (0, -2) and
// radius 22 the first points are (0, 20) and about (6.7, 7.3).
Shape Star(vec2 center, float radius, float round) {
  std::vector<vec2> points;
  for (int i = 0; i < 10; ++i) {
    float angle = glm::radians(36.0f * i), r = (i % 2 ? 0.52f : 1) * radius;
    points.push_back(center + r * vec2(std::sin(angle), std::cos(angle)));
  }
  return Polygon(points, round);
}

/// A bold arrow head that points up.
Shape Chevron(float height) {
  // The tip lies 7 units above `height` and the ends 8 below it. With height 0 the arrow is
  // therefore nearly centred, and can be turned about the origin to point in other directions.
  return Line({{-16, height - 8}, {0, height + 7}, {16, height - 8}}, 12);
}

void Icons() {
  // Has to come before the first icon, whose destructor writes into this folder.
  std::filesystem::create_directories(folder / "icons");

  Icon("play").Part(Polygon({{-11, 16}, {-11, -16}, {16, 0}}, 6), White);
  Icon("pause").Part(Box({-18, -20}, {-5, 20}, 5) | Box({5, -20}, {18, 20}, 5), White);
  {
    Shape gear = Circle({0, 0}, 17);
    // Turned rotates about the origin, so one tooth at the top becomes a ring of eight. It begins
    // at 10, well inside the circle's radius of 17, so that no gap opens between them.
    for (int i = 0; i < 8; ++i) gear = gear | Box({-5, 10}, {5, 25}, 3).Turned(45.0f * i);
    Icon("settings").Part(gear - Circle({0, 0}, 7.5f), White);
  }
  Icon("back").Part(Line({{-3, 17}, {-19, 1}, {-3, -15}}, 10) | Line({{-18, 1}, {20, 1}}, 10),
                    White);
  // Shapes joined with | are one part with one outline around them. As two parts, the second
  // stroke's outline would cut across the first.
  Icon("close").Part(Line({{-15, 15}, {15, -15}}, 12) | Line({{-15, -15}, {15, 15}}, 12), White);
  // The roof comes last so that its outline overlaps the walls, which reach up to 8 while the roof
  // begins at 2.
  Icon("home")
      .Part(Box({-17, -23}, {17, 8}, 3), Cream)
      .Part(Box({-6, -23}, {6, -4}, 2), Brown)
      .Part(Polygon({{-23, 2}, {0, 22}, {23, 2}}, 3), Red);
  // The arc's angles are in degrees clockwise from the top, so 285 to 350 puts the gleam at the
  // upper left of the left lobe.
  Icon("heart")
      .Part((Circle({-10.5f, 7}, 12.5f) | Circle({10.5f, 7}, 12.5f) |
             Polygon({{-19, 0}, {0, -21}, {19, 0}, {0, 8}}, 2)),
            Red)
      .Mark(Arc({-10.5f, 7}, 7.5f, 3.5f, 285, 350), Lighter(Red, 0.65f));
  Icon("star").Part(Star({0, -2}, 22, 4), Yellow).Mark(Line({{-3, 11}, {-6, 5}}, 3.5f), White);
  Icon("coin")
      .Part(Circle({0, 0}, 25), Yellow)
      .Mark(Circle({0, 0}, 18.5f) - Circle({0, 0}, 16), Darker(Orange, 0.1f))
      .Mark(Star({0, -0.5f}, 9.5f, 1.5f), Darker(Orange, 0.1f));
  {
    // The notches are cut before the ticket is turned, so they stay at its ends. The marks are
    // turned by the same 20 degrees, each on its own.
    const Shape notches = Circle({-26, 0}, 6) | Circle({26, 0}, 6);
    Icon("ticket")
        .Part((Box({-26, -16}, {26, 16}, 4) - notches).Turned(20), Orange)
        .Mark((Box({-20, -10.5f}, {20, 10.5f}, 2) - Box({-18, -8.5f}, {18, 8.5f}, 1)).Turned(20),
              Lighter(Orange, 0.5f))
        .Mark(Star({0, 0}, 8, 1.5f).Turned(20), Cream);
  }
  Icon("backpack")
      .Part(Arc({0, 17}, 7, 5, -90, 90), Brown)
      .Part(Box({-25, -17}, {-12, 0}, 5) | Box({12, -17}, {25, 0}, 5), Brown)
      .Part(Box({-18, -25}, {18, 19}, 11), Orange)
      .Part(Box({-11, -20}, {11, -3}, 4), Yellow)
      .Mark(Line({{-11, 6}, {11, 6}}, 3))
      .Mark(Line({{0, -6}, {0, -10}}, 3));
  // The marks build the cube's sides in order: the dark right side, then a green band that hangs 6
  // units over both sides, then the top, which covers the band's upper part.
  Icon("block")
      .Part(Polygon({{0, 25}, {23, 13}, {23, -13}, {0, -25}, {-23, -13}, {-23, 13}}, 2), Brown)
      .Mark(Polygon({{0, 1}, {23, 13}, {23, -13}, {0, -25}}, 1), Darker(Brown, 0.25f))
      .Mark(Polygon({{0, 25}, {23, 13}, {23, 7}, {0, -5}, {-23, 7}, {-23, 13}}, 1),
            Darker(Green, 0.2f))
      .Mark(Polygon({{0, 25}, {23, 13}, {0, 1}, {-23, 13}}, 1), Lighter(Green, 0.15f));
  Icon("shirt").Part(Polygon({{-9, 22},
                              {-28, 10},
                              {-21, -4},
                              {-14, 0},
                              {-14, -23},
                              {14, -23},
                              {14, 0},
                              {21, -4},
                              {28, 10},
                              {9, 22}},
                             3) -
                         Circle({0, 24}, 8),
                     Blue);
  Icon("trousers")
      .Part(Polygon({{-15, 24}, {15, 24}, {19, -24}, {3, -24}, {0, 4}, {-3, -24}, {-19, -24}}, 3),
            Blue)
      .Part(Box({-16, 16}, {16, 25}, 3), Brown);
  Icon("hat")
      .Part(Box({-15, -8}, {15, 21}, 8), Yellow)
      .Part(Box({-15, -8}, {15, 2}, 2), Red)
      .Part(Box({-28, -16}, {28, -6}, 5), Yellow);
  Icon("hair")
      .Part(Circle({0, 4}, 23) | Box({-23, -24}, {23, 4}, 6), Brown)
      .Part(Box({-14, -18}, {14, 8}, 8), Cream)
      .Mark(Circle({-6, -4}, 2.4f) | Circle({6, -4}, 2.4f));
  Icon("gem")
      .Part(Polygon({{-14, 19}, {14, 19}, {26, 5}, {0, -24}, {-26, 5}}, 3), Blue)
      .Mark(Polygon({{-8, 16}, {8, 16}, {13, 5}, {-13, 5}}, 1), Lighter(Blue, 0.5f));
  Icon("leave")
      .Part(Box({-22, -24}, {6, 24}, 4), Brown)
      .Mark(Circle({-15, -1}, 2.8f), Yellow)
      .Part(Line({{6, 0}, {23, 0}}, 7) | Line({{16, 9}, {25, 0}, {16, -9}}, 7), White);
  // Both parts are drawn upright and turned by the same angle about the origin, which keeps the
  // head square to the handle.
  Icon("hammer")
      .Part(Box({-4, -28}, {4, 14}, 3).Turned(35), Brown)
      .Part(Box({-17, 5}, {15, 23}, 4).Turned(35), Grey);
  // Two circles of the same size, 8 units apart, leave a crescent: its top lies at 21 and the cut
  // at 13, so it is 8 thick in the middle. The box trims its ends at 25 units to either side.
  Icon("pickaxe")
      .Part(Box({-4, -29}, {4, 22}, 3).Turned(40), Brown)
      .Part(
          ((Circle({0, -14}, 35) - Circle({0, -22}, 35)) & Box({-25, -10}, {25, 25}, 2)).Turned(40),
          Blue);
  Icon("hand").Part(Line({{-13, -4}, {-14, 13}}, 8) | Line({{-4, 0}, {-4.5f, 20}}, 8) |
                        Line({{5, 0}, {5.5f, 18}}, 8) | Line({{13, -4}, {15, 10}}, 8) |
                        Line({{-12, -14}, {-22, -3}}, 8) | Box({-17, -24}, {17, 2}, 10),
                    Skin);
  Icon("jump")
      .Part(Chevron(16), White)
      .Part(Chevron(0), White)
      .Part(Box({-19, -26}, {19, -17}, 4), Green);
  {
    constexpr float end = -15;  // where the arrow's head is, in degrees
    // The point of the ring, with radius 16, where the arc stops: about (-4.1, 15.5) for -15
    // degrees.
    vec2 tip = 16.0f * vec2(std::sin(glm::radians(end)), std::cos(glm::radians(end)));
    // The head is drawn pointing right, which is the clockwise direction at the top of the ring.
    // It has to be turned first and moved afterwards; the other way round, the turn would carry it
    // along the ring, away from the arc's end.
    Shape head = Polygon({{-2, 11}, {14, 0}, {-2, -11}}, 2).Turned(end).Moved(tip);
    // The arc runs from 85 to 345 degrees. The head follows `end` as well, so changing it moves
    // both.
    Icon("rotate").Part((Arc({0, 0}, 16, 9, 85, 360 + end) | head).Moved({0, -2}), White);
  }
  {
    Shape wing = Line({{4, -9}, {5, 3}, {13, 13}, {25, 17}}, 9) | Line({{6, 0}, {22, 7}}, 9) |
                 Line({{6, -6}, {17, -2}}, 9) | Line({{5, -12}, {11, -11}}, 8);
    // A mirrored wing: the distance at a point is the one that the right wing has at the point
    // with x negated. The function holds its own copy of the wing.
    Shape other{[wing](vec2 p) { return wing.distance({-p.x, p.y}); }};
    Icon("wings").Part(wing | other, White);
  }
  Icon("boot")
      .Part(Box({-15, -16}, {5, 23}, 5) | Box({-15, -16}, {22, 2}, 8), Orange)
      .Part(Box({-18, -24}, {24, -15}, 4), Brown)
      .Part(Box({-18, 13}, {8, 23}, 4), Cream);
  // The shaft is joined after the jaw has been cut open, so the cut can't reach it, and the whole
  // is turned at the end.
  Icon("wrench").Part(
      ((Circle({0, 15}, 13) - Box({-5.5f, 14}, {5.5f, 32}, 2)) | Line({{0, 6}, {0, -22}}, 11))
          .Turned(40),
      Grey);
  Icon("horseshoe")
      .Part(Arc({0, 4}, 15, 12, -90, 90) | Line({{-15, 4}, {-11, -18}}, 12) |
                Line({{15, 4}, {11, -18}}, 12),
            Yellow)
      .Mark(Circle({-14, -3}, 2.2f) | Circle({14, -3}, 2.2f) | Circle({-12, 12}, 2.2f) |
            Circle({12, 12}, 2.2f));
  Icon("blueprint")
      .Part(Box({-22, -22}, {22, 22}, 5), Blue)
      .Mark(Line({{-13, 1}, {0, 13}, {13, 1}}, 3.5f) |
                Line({{-9, 2}, {-9, -12}, {9, -12}, {9, 2}}, 3.5f),
            White);
  const std::pair<const char*, float> ways[] = {
      {"up", 0}, {"right", 90}, {"down", 180}, {"left", 270}};
  for (auto [name, turn] : ways) Icon(name).Part(Chevron(0).Turned(turn), White);
  // The guard is painted last, from -12 to -5, and hides the gap between the grip, which ends at
  // -10, and the blade, which begins at -6.
  Icon("sword")
      .Part(Polygon({{-5, -6}, {-5, 22}, {0, 28}, {5, 22}, {5, -6}}, 1).Turned(45), Hex(0xDCE8F5))
      .Mark(Line({{0, -4}, {0, 20}}, 2).Turned(45), Grey)
      .Part(Box({-3.5f, -26}, {3.5f, -10}, 3).Turned(45), Brown)
      .Part(Box({-13, -12}, {13, -5}, 3).Turned(45), Yellow);
  // The body is where two circles overlap. Their centres are 14 units above and below the middle
  // and their radius is 27, so it is 13 units high to either side and comes to a point at each
  // end. It covers the root of the tail.
  Icon("fish")
      .Part(Polygon({{10, 0}, {24, 13}, {20, 0}, {24, -13}}, 2.5f), Orange)
      .Part(Circle({-5, -14}, 27) & Circle({-5, 14}, 27), Orange)
      .Mark(Circle({-15, 3}, 3.2f))
      .Mark(Arc({-14, 0}, 11, 2.5f, 55, 125), Darker(Orange, 0.35f));
  Icon("map")
      .Part(Polygon({{-23, 16}, {-8, 21}, {-8, -16}, {-23, -21}}, 2), Cream)
      .Part(Polygon({{23, 21}, {8, 16}, {8, -21}, {23, -16}}, 2), Cream)
      .Part(Polygon({{-8, 21}, {8, 16}, {8, -21}, {-8, -16}}, 2), Hex(0xF6DFB0))
      .Mark(Line({{-18, -9}, {-14, -4}}, 3.5f) | Line({{-9, -2}, {-3, -3}}, 3.5f) |
                Line({{2, -1}, {7, 3}}, 3.5f),
            Red)
      .Mark(Line({{12, 5}, {19, 12}}, 4) | Line({{12, 12}, {19, 5}}, 4), Red);
  // The shackle's legs end at 0, below the top of the body at 4, so the body has to come after
  // them.
  Icon("lock")
      .Part(
          Arc({0, 8}, 11, 6, -90, 90) | Line({{-11, 8}, {-11, 0}}, 6) | Line({{11, 8}, {11, 0}}, 6),
          Grey)
      .Part(Box({-19, -25}, {19, 4}, 6), Yellow)
      .Mark(Circle({0, -8}, 4.5f) | Line({{0, -9}, {0, -16}}, 4));
  Icon("check").Part(Line({{-18, -1}, {-6, -14}, {18, 14}}, 12), Hex(0x96EE62));
  Icon("plus").Part(Line({{-18, 0}, {18, 0}}, 12) | Line({{0, -18}, {0, 18}}, 12), White);
  Icon("minus").Part(Line({{-18, 0}, {18, 0}}, 12), White);
  Icon("question")
      .Part(Arc({0, 11}, 10, 10, -90, 120) | Line({{8, 5}, {0, -1}, {0, -7}}, 10) |
                Circle({0, -21}, 5.8f),
            White);
  // The button spans x from -17 to -1 for the left side and 1 to 17 for the right. It reaches up
  // to 30, beyond the mouse's 27, and the intersection below trims it to the rounded top.
  for (float side : {-1.0f, 1.0f}) {
    const Shape mouse = Box({-18, -27}, {18, 27}, 17);
    const Shape button = Box({side * 9 - 8, 3}, {side * 9 + 8, 30}, 1);
    Icon(side < 0 ? "mouse-left" : "mouse-right").Part(mouse, White).Mark(button & mouse, Blue);
  }
  Icon("speaker")
      .Part(Polygon({{-22, 6}, {-13, 6}, {-2, 16}, {-2, -16}, {-13, -6}, {-22, -6}}, 3), White)
      .Part(Arc({-2, 0}, 14, 5.5f, 50, 130), White)
      .Part(Arc({-2, 0}, 24, 5.5f, 55, 125), White);
  Icon("music").Part(Polygon({{-11, 15}, {17, 22}, {17, 15}, {-11, 8}}, 2) |
                         Line({{-10, 12}, {-10, -15}}, 5.5f) | Line({{17, 18}, {17, -9}}, 5.5f) |
                         Circle({-15, -16}, 8) | Circle({12, -10}, 8),
                     Purple);
  Icon("save")
      .Part(Polygon({{-20, 20}, {13, 20}, {20, 13}, {20, -20}, {-20, -20}}, 4), Blue)
      .Mark(Box({-12, 6}, {9, 24}, 1), White)
      .Mark(Box({1, 10}, {6, 20}, 1))
      .Mark(Box({-14, -24}, {14, -3}, 2), White)
      .Mark(Line({{-8, -10}, {8, -10}}, 3) | Line({{-8, -17}, {8, -17}}, 3), Grey);
  Icon("trash")
      .Part(Polygon({{-15, 8}, {15, 8}, {12, -22}, {-12, -22}}, 3), Grey)
      .Mark(Line({{-7, 1}, {-6, -17}}, 3.5f) | Line({{0, 1}, {0, -17}}, 3.5f) |
            Line({{7, 1}, {6, -17}}, 3.5f))
      .Part(Box({-7, 14}, {7, 24}, 4), Grey)
      .Part(Box({-22, 10}, {22, 18}, 3), Grey);
  // The yellow and the red part share the edge from (9, 19) to (19, 9); the later one's outline
  // draws the line between them.
  Icon("pencil")
      .Part(Polygon({{-22, -22}, {-19, -9}, {9, 19}, {19, 9}, {-9, -19}}, 2), Yellow)
      .Part(Polygon({{9, 19}, {14, 24}, {24, 14}, {19, 9}}, 3), Red)
      .Mark(Polygon({{-22, -22}, {-20, -14}, {-14, -20}}, 1));
  Icon("camera")
      .Part(Box({-11, 8}, {11, 21}, 4), Grey)
      .Part(Box({-25, -19}, {25, 14}, 6), Hex(0x6C7FB0))
      .Part(Circle({0, -3}, 12), White)
      .Mark(Circle({0, -3}, 8), Blue)
      .Mark(Circle({-3, 0}, 2.5f), White)
      .Mark(Circle({18, 7}, 2.8f), Yellow);
}
}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::cerr << "Usage: build-ui FOLDER, such as content/widgets\n";
    return 2;
  }
  // Must precede Widgets and Icons, which write relative to it. Files of the same name are
  // overwritten, but others stay: the picture of a widget or icon that was renamed here has to be
  // deleted by hand.
  folder = argv[1];
  std::filesystem::create_directories(folder);
  Widgets();
  Icons();
}
