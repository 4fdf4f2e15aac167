// Draws the icons of all resources, content/crafting/icons/. Change one here, then run
// build/everyday/tools/build-resources in the game's folder.
#include "icon.h"

using namespace shapes;

namespace {
/// Draws an edged lump of coal or stone, lit from above.
void Lump(const std::string& name, Color color, Color vein) {
  // Coal and stone share this outline and differ only in colours. The veins come last, so that
  // they run across the light and the dark facet.
  Icon(name)
      .Part(Polygon({{-22, -14}, {-20, 6}, {-6, 20}, {12, 17}, {23, 2}, {20, -16}, {2, -21}}, 3),
            color)
      .Mark(Polygon({{-17, 6}, {-5, 17}, {10, 14}, {3, 3}}, 1), Lighter(color, 0.35f))
      .Mark(Polygon({{-17, 2}, {0, 0}, {-4, -16}, {-18, -12}}, 1), Darker(color, 0.12f))
      .Mark(Line({{7, 3}, {15, -2}}, 5) | Line({{-12, -6}, {-7, -8}}, 5) | Circle({8, -12}, 3.4f) |
                Circle({-3, 8}, 2.8f),
            vein);
}

/// Draws a pile of three metal bars.
void Bars(const std::string& name, Color color) {
  // A bar is a trapezoid around `at`, 22 wide at the bottom, 14 at the top and 13 high.
  auto bar = [](vec2 at) {
    return Polygon({at + vec2(-11, -7), at + vec2(-7, 6), at + vec2(7, 6), at + vec2(11, -7)},
                   2.5f);
  };
  auto light = [](vec2 at) { return Line({at + vec2(-6, 4), at + vec2(5, 4)}, 3.5f); };
  Icon icon(name);
  // The lower bars reach from x = -24 to -2 and from 2 to 24. The third sits above the gap and is
  // drawn last, so it lies in front.
  for (vec2 at : {vec2(-13, -12), vec2(13, -12), vec2(0, 8)})
    icon.Part(bar(at), color).Mark(light(at), Lighter(color, 0.6f));
}

enum class Cut { Brilliant, Step, Rose, Shard };

// Each cut is an outline in the main colour with facets laid over it. The switch has no default: a
// new cut needs its own case, or its icon gets no shapes.
void Gem(const std::string& name, Color color, Cut cut) {
  const Color light = Lighter(color, 0.5f), dark = Darker(color, 0.25f);
  Icon icon(name);
  switch (cut) {
    // The dark facet runs from the left corner down to the tip at {0, -23}, and the light one is
    // the flat top.
    case Cut::Brilliant:
      icon.Part(Polygon({{-13, 18}, {13, 18}, {25, 4}, {0, -23}, {-25, 4}}, 2), color)
          .Mark(Polygon({{-25, 4}, {-10, 4}, {0, -23}}, 0.5f), dark)
          .Mark(Polygon({{-8, 16}, {8, 16}, {11, 5}, {-11, 5}}, 0.5f), light);
      break;
    case Cut::Step:
      icon.Part(Polygon({{-10, 23},
                         {10, 23},
                         {19, 13},
                         {19, -13},
                         {10, -23},
                         {-10, -23},
                         {-19, -13},
                         {-19, 13}},
                        2),
                color)
          .Mark(
              Polygon(
                  {{-6, 14}, {6, 14}, {10, 9}, {10, -9}, {6, -14}, {-6, -14}, {-10, -9}, {-10, 9}},
                  1),
              light)
          .Mark(Line({{-4, 8}, {4, 0}}, 3), White);
      break;
    // The light hexagon is the outline at roughly 0.56 of its size (14 of 25 in height), and the
    // dark facet fills part of the rim at the lower right.
    case Cut::Rose:
      icon.Part(Polygon({{0, 25}, {21, 12}, {21, -12}, {0, -25}, {-21, -12}, {-21, 12}}, 2), color)
          .Mark(Polygon({{0, 14}, {12, 7}, {12, -7}, {0, -14}, {-12, -7}, {-12, 7}}, 0.5f), light)
          .Mark(Polygon({{0, -14}, {12, -7}, {20, -11}, {0, -23}}, 0.5f), dark)
          .Mark(Line({{-5, 6}, {1, 9}}, 3), White);
      break;
    // The three crystals stand on the same base line, y = -22. The darker outer two are drawn
    // first, so the tall one in the middle overlaps them.
    case Cut::Shard:
      icon.Part(Polygon({{10, -22}, {4, 2}, {13, 12}, {23, 2}, {21, -22}}, 2), Darker(color, 0.12f))
          .Part(Polygon({{-22, -22}, {-23, -4}, {-14, 6}, {-6, -4}, {-7, -22}}, 2),
                Darker(color, 0.12f))
          .Part(Polygon({{-11, -22}, {-12, 13}, {0, 26}, {12, 13}, {11, -22}}, 2), color)
          .Mark(Polygon({{-9, 11}, {0, 22}, {0, -18}, {-8, -18}}, 1), light);
  }
}

/// Draws a heap of grains.
void Heap(const std::string& name, Color color) {
  Icon(name)
      .Part(Polygon({{-23, -16}, {-10, 3}, {0, 13}, {9, 6}, {23, -16}}, 5), color)
      .Mark(Polygon({{-8, 3}, {0, 11}, {6, 5}, {0, 0}}, 1.5f), Lighter(color, 0.45f))
      .Mark(Circle({-12, -12}, 2.2f) | Circle({2, -8}, 2.2f) | Circle({11, -15}, 2.2f) |
                Circle({-3, -17}, 2.2f) | Circle({9, -3}, 1.8f),
            Darker(color, 0.3f));
}

// A leaf is where two circles overlap. At size 1 it is 2 * (19 - 13) = 12 wide and about 28 high.
// It is turned before it is moved, so it turns around its own middle; a positive angle leans the
// tip to the right. `size` doesn't scale `at`.
Shape Leaf(float turn, vec2 at, float size = 1) {
  return (Circle({-13 * size, 0}, 19 * size) & Circle({13 * size, 0}, 19 * size))
      .Turned(turn)
      .Moved(at);
}
// Returns a distance that is negative inside the egg and 0 on its edge. Heights above the centre
// count only 0.78, so a radius of 20 reaches about 25.6 up but 20 down. Up there the value is
// smaller than the true distance. The lambda copies its values, as the shape outlives this call.
Shape Egg(vec2 center, float radius) {
  return {[=](vec2 p) {
    const vec2 q = p - center;
    return glm::length(vec2(q.x, q.y * (q.y > 0 ? 0.78f : 1))) - radius;
  }};
}
}  // namespace

int main() {
  // Has to be set before the first icon is drawn.
  folder = "content/crafting";

  constexpr Color Gold = Hex(0xFFC933), Silver = Hex(0xDCE6F2), Copper = Hex(0xE88A5A),
                  Stone = Hex(0xA3ABBD), Wood = Hex(0xC08A50), Clay = Hex(0xD9825E),
                  Sand = Hex(0xF3DC9A), Straw = Hex(0xE8C45A);

  Lump("coal", Hex(0x4A4E66), Hex(0x7C83A3));
  Lump("stone", Stone, Darker(Stone, 0.3f));
  Bars("iron", Hex(0x9AA9BF));
  Bars("copper", Copper);
  Bars("silver", Silver);
  Bars("gold", Gold);
  Gem("diamond", Hex(0x6FE0F2), Cut::Brilliant);
  Gem("emerald", Hex(0x3FCB6E), Cut::Step);
  Gem("ruby", Hex(0xEF3F5E), Cut::Rose);
  Gem("amethyst", Hex(0xA56BEB), Cut::Shard);
  // An ice cube seen from a corner: the hexagon's own colour serves as the left face, with a
  // lighter top and a darker right face laid on it.
  Icon("ice")
      .Part(Polygon({{0, 25}, {22, 13}, {22, -12}, {0, -24}, {-22, -12}, {-22, 13}}, 2),
            Hex(0xA9DDF8))
      .Mark(Polygon({{0, 24}, {21, 13}, {0, 2}, {-21, 13}}, 1), Hex(0xE8F8FF))
      .Mark(Polygon({{0, 1}, {21, 12}, {21, -11}, {0, -23}}, 1), Hex(0x7FC3EC))
      .Mark(Line({{-15, 2}, {-15, -6}}, 3.4f), White);
  Heap("sand", Sand);
  Icon("clay")
      .Part(Box({-23, -18}, {23, 6}, 7), Clay)
      .Part(Box({-13, -2}, {14, 18}, 7), Lighter(Clay, 0.12f))
      .Mark(Line({{-7, 11}, {3, 11}}, 4), Lighter(Clay, 0.5f))
      .Mark(Line({{-16, -10}, {-8, -10}}, 3) | Line({{6, -12}, {15, -12}}, 3), Darker(Clay, 0.3f));
  // Log and grain are turned by the same angle, so the lines stay parallel to the bark. The turn
  // takes the middle of the log's right end, {16, 1}, to about {15, 6}, where the circles of the
  // cut face are centred; a new angle needs a new centre. Subtracting the smaller circle leaves a
  // ring.
  Icon("wood")
      .Part(Box({-24, -12}, {16, 14}, 8).Turned(-18), Brown)
      .Mark((Line({{-15, 6}, {2, 6}}, 3) | Line({{-17, -3}, {-2, -3}}, 3)).Turned(-18),
            Darker(Brown, 0.3f))
      .Part(Circle({15, 6}, 13), Lighter(Wood, 0.45f))
      .Mark(Circle({15, 6}, 8.5f) - Circle({15, 6}, 6), Wood)
      .Mark(Circle({15, 6}, 2.5f), Wood);
  // The liquid leaves 3 units of glass at the sides and bottom. Its surface is a bent line at the
  // liquid's upper edge, and the cork overlaps the neck by 2.
  Icon("colorant")
      .Part(Box({-16, -24}, {16, 8}, 8), Hex(0xEAF4FF))
      .Mark(Box({-13, -21}, {13, -3}, 5), Hex(0xF0569C))
      .Mark(Line({{-13, -3}, {0, -6}, {13, -3}}, 5), Hex(0xFF8FC0))
      .Part(Box({-9, 6}, {9, 17}, 2), Hex(0xEAF4FF))
      .Part(Box({-11, 15}, {11, 24}, 3), Brown);
  Icon("egg")
      .Part(Egg({0, -2}, 20), Cream)
      .Mark(
          Circle({-7, -8}, 4) | Circle({6, 3}, 3) | Circle({5, -14}, 3.4f) | Circle({-4, 10}, 2.4f),
          Hex(0xF2B66A));
  {
    // The braces end the life of `icon` before the next picture begins.
    Icon icon("fibre");
    // The stalks lean by 25.5, 12.75 and 0 degrees and cross at the origin. The outer ones come
    // first and the upright one last, on top; the band then ties them just below the crossing.
    for (float turn : {-34.0f, 34.0f, -17.0f, 17.0f, 0.0f})
      icon.Part(Line({{0, -24}, {0, 22}}, 6).Turned(turn * 0.75f), Lighter(Straw, 0.15f));
    icon.Part(Box({-11, -9}, {11, -1}, 3), Hex(0xD0574B));
  }
  // The two facets share the edge from {3, -2} to {1, 21}, so both must change together.
  Icon("flint")
      .Part(Polygon({{-15, -20}, {-18, 4}, {2, 24}, {17, 2}, {10, -18}}, 2), Hex(0x5B6178))
      .Mark(Polygon({{-15, 3}, {1, 21}, {3, -2}}, 0.5f), Hex(0x98A0BC))
      .Mark(Polygon({{3, -2}, {1, 21}, {14, 2}}, 0.5f), Hex(0x747B97));
  // The ribs are a middle line and two mirrored pairs that spread upwards. The fan begins at y =
  // -17 and covers the top of the hinge, which ends at -14.
  Icon("shell")
      .Part(Box({-8, -24}, {8, -14}, 4), Hex(0xF7A9A0))
      .Part(Polygon({{-6, -17},
                     {-23, -3},
                     {-21, 10},
                     {-11, 19},
                     {0, 22},
                     {11, 19},
                     {21, 10},
                     {23, -3},
                     {6, -17}},
                    3),
            Hex(0xFFC9B8))
      .Mark(Line({{0, -14}, {0, 16}}, 3) | Line({{-4, -14}, {-11, 13}}, 3) |
                Line({{4, -14}, {11, 13}}, 3) | Line({{-7, -13}, {-19, 6}}, 3) |
                Line({{7, -13}, {19, 6}}, 3),
            Hex(0xF08C85));
  Icon("pearl")
      .Part(Circle({0, 0}, 19), Hex(0xF3ECFA))
      .Mark(Arc({0, 0}, 13, 4, 100, 200), Hex(0xD9C8F0))
      .Mark(Circle({-6, 7}, 5), White);
  // The drop joins a circle and a pointed top. At y = 0 the circle is about 14.4 wide to each
  // side, so the corners at 14 lie just inside it and leave no step.
  Icon("resin")
      .Part(Circle({0, -7}, 16) | Polygon({{-14, 0}, {2, 24}, {14, 0}}, 2), Hex(0xF59B24))
      .Mark(Arc({0, -7}, 10, 4, 190, 290), Hex(0xFFD37A))
      .Mark(
          Circle({4, -6}, 2.5f) | Line({{4, -6}, {8, -2}}, 1.8f) | Line({{4, -6}, {8, -10}}, 1.8f),
          Hex(0x9C4C12));
  // The main vein climbs 40 over a width of 31, which is a lean of about 38 degrees, the same as
  // the leaf's turn. The veins are fixed points, so they must be redrawn if the leaf's angle,
  // place or size changes.
  Icon("leaf")
      .Part(Leaf(38, {3, 4}, 1.75f), Green)
      .Mark(Line({{-17, -22}, {14, 18}}, 3.4f), Darker(Green, 0.4f))
      .Mark(Line({{-7, -9}, {-9, 3}}, 2.8f) | Line({{2, 3}, {0, 16}}, 2.8f) |
                Line({{-5, -7}, {8, -8}}, 2.8f) | Line({{4, 5}, {17, 4}}, 2.8f),
            Darker(Green, 0.4f));
  // The box cuts off the circle below y = -3, which makes a cap with a flat underside. The stem
  // reaches up to 4, so the cap hides its end.
  Icon("mushroom")
      .Part(Box({-8, -24}, {8, 4}, 6), Cream)
      .Part(Circle({0, -4}, 25) & Box({-26, -3}, {26, 26}, 4), Red)
      .Mark(Circle({-11, 6}, 4.2f) | Circle({3, 12}, 4.8f) | Circle({14, 4}, 3.6f), White);
  // The lighter seed comes last and lies over the two that lean outwards.
  Icon("seeds")
      .Part(Leaf(-35, {-12, -8}), Hex(0xB98A4E))
      .Part(Leaf(30, {12, -8}), Hex(0xB98A4E))
      .Part(Leaf(0, {0, 7}), Hex(0xD3A766));
}
