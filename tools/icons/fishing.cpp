/*
 * Draws the pictures of fishing gear and its upgrades. Two helpers draw the things that exist in
 * several colours, so that a change of shape reaches the whole set. The registered function calls
 * them and draws the rest directly.
 */
#include "icon.h"

using namespace shapes;

namespace {
// Draws the line and the hook first, so that the rod covers the line's upper end. The reel takes a
// lighter shade of the grip, so two colours are enough for a variant.
void Rod(const std::string& name, Color color, Color grip) {
  Icon(name)
      .Mark(Line({{21, 24}, {23, -8}}, 2.2f), White)
      .Mark(Arc({19, -10}, 5, 3, 90, 260), Ink)
      .Part(Line({{-24, -24}, {-4, 2}, {20, 25}}, 4.5f), color)
      .Part(Line({{-24, -24}, {-14, -11}}, 9), grip)
      .Part(Circle({-3, -12}, 8), Lighter(grip, 0.35f))
      .Mark(Circle({-3, -12}, 2.8f), Ink);
}
// Each dark curve is a circle minus the same circle moved up by 4 units, which leaves a crescent
// at its lower edge. Intersecting it with the scale keeps it from spilling over the outline.
void FishScale(const std::string& name, Color color) {
  const Shape scale = Circle({0, 4}, 20) | Polygon({{-19, 6}, {0, -25}, {19, 6}}, 2);
  Icon(name)
      .Part(scale, color)
      .Mark((Circle({0, 10}, 17) - Circle({0, 14}, 17)) & scale, Darker(color, 0.3f))
      .Mark((Circle({0, 2}, 13) - Circle({0, 6}, 13)) & scale, Darker(color, 0.3f))
      .Mark(Arc({0, 6}, 14, 4, 290, 340), White);
}
}  // namespace

static const IconSet fishing([] {
  // The body is where two circles of radius 27 overlap. Their centres lie 14 units above and below
  // the axis, so it is 27 - 14 = 13 units high on each side. The tail comes first, and the body
  // hides its root.
  Icon("fish")
      .Part(Polygon({{10, 0}, {24, 13}, {20, 0}, {24, -13}}, 2.5f), Orange)
      .Part(Circle({-5, -14}, 27) & Circle({-5, 14}, 27), Orange)
      .Mark(Circle({-15, 3}, 3.2f))
      .Mark(Arc({-14, 0}, 11, 2.5f, 55, 125), Darker(Orange, 0.35f));
  Rod("rod", Brown, Red);
  Rod("silver-rod", Hex(0xDCE6F2), Blue);
  Rod("golden-rod", Yellow, Red);
  FishScale("bronze-scale", Hex(0xD98A54));
  FishScale("silver-scale", Hex(0xCBD8E8));
  FishScale("golden-scale", Yellow);
  // The slanted threads lie 8 units apart, and the boards are drawn last to cover the ends of the
  // spool.
  Icon("strong-line")
      .Part(Box({-16, -22}, {16, 22}, 4), Hex(0x8FD3F4))
      .Mark(Line({{-15, 10}, {15, 14}}, 3) | Line({{-15, 2}, {15, 6}}, 3) |
                Line({{-15, -6}, {15, -2}}, 3) | Line({{-15, -14}, {15, -10}}, 3),
            White)
      .Part(Box({-22, 16}, {22, 25}, 3), Brown)
      .Part(Box({-22, -25}, {22, -16}, 3), Brown);
  Icon("bright-float")
      .Part(Line({{0, -26}, {0, 26}}, 5), Brown)
      .Part(Circle({0, -2}, 17), White)
      .Mark(Circle({0, -2}, 17) & Box({-20, -2}, {20, 20}), Red);
  Icon("quick-reel")
      .Part(Line({{0, 0}, {18, 18}}, 6), Ink)
      .Part(Circle({20, 20}, 7), Cream)
      .Part(Circle({-3, -3}, 21), Blue)
      .Mark(Circle({-3, -3}, 13) - Circle({-3, -3}, 9), White)
      .Mark(Circle({-3, -3}, 4), White);
  // The shank stands at x = 8, where the arc begins: its centre is at -4 and its radius is 12. All
  // three pieces form one part, so no outline crosses the joints.
  Icon("large-hook")
      .Part(Line({{8, 24}, {8, -4}}, 7) | Arc({-4, -6}, 12, 7, 90, 285) |
                Polygon({{-16, -4}, {-18, 8}, {-9, -1}}, 1),
            Grey)
      .Part(Circle({8, 22}, 7) - Circle({8, 22}, 3), Grey);
  Icon("tasty-baits")
      .Part(Line({{-20, -4}, {-10, 8}, {0, -2}, {10, 10}, {20, 2}}, 12), Hex(0xF28CA0))
      .Mark(Line({{-12, 2}, {-8, 9}}, 2.5f) | Line({{7, 4}, {12, 11}}, 2.5f), Hex(0xC65A78))
      .Mark(Circle({19, 4}, 2.4f));
});
