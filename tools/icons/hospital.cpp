/*
 * Draws the pictures of the hospital and its remedies. The two medicines in bottles share a helper
 * and differ in colours and label, while a cross shared by two icons is defined once.
 */
#include "icon.h"

using namespace shapes;

namespace {
// The label is given around the origin. It is moved down by 7.5 units to the middle of the cream
// field, which spans -20 to 5, and has to fit its 28 by 25 units because nothing clips it.
void Bottle(const std::string& name, Color color, Color cap, const Shape& label, Color ink) {
  Icon(name)
      .Part(Box({-9, 12}, {9, 27}, 3), cap)
      .Part(Box({-18, -27}, {18, 14}, 9), color)
      .Mark(Box({-14, -20}, {14, 5}, 4), Cream)
      .Mark(label.Moved({0, -7.5f}), ink);
}
}  // namespace

static const IconSet hospital([] {
  // Both icons below use this cross. The first widens it by 2 units on every side, so its arms are
  // 14 units wide instead of 10.
  const Shape cross = Box({-5, -15}, {5, 15}, 2) | Box({-15, -5}, {15, 5}, 2);
  Icon("hospital").Part(Box({-26, -26}, {26, 26}, 9), White).Mark(cross.Grown(2), Red);
  Icon("hospital-coin")
      .Part(Circle({0, 0}, 27), Yellow)
      .Mark(Circle({0, 0}, 20), Lighter(Yellow, 0.35f))
      .Mark(cross, Red);
  // A circle without a size gives the loop a shape to add to. The body covers that spot.
  Shape knobs = Circle({0, 0}, 0);
  // Eight stalks at steps of 45 degrees go once around. They start at the centre, so the body,
  // with a radius of 17, hides their inner ends.
  for (int i = 0; i < 8; ++i)
    knobs = knobs | (Line({{0, 0}, {0, 22}}, 5) | Circle({0, 24}, 5)).Turned(45.0f * float(i));
  Icon("virus")
      .Part(knobs | Circle({0, 0}, 17), Green)
      .Mark(Circle({-6, 4}, 4.5f) | Circle({6, 4}, 4.5f), White)
      .Mark(Circle({-5, 3}, 2.2f) | Circle({5, 3}, 2.2f))
      .Mark(Arc({0, -2}, 7, 2.8f, 115, 245));
  Icon("plaster")
      .Part(Box({-28, -11}, {28, 11}, 10).Turned(-35), Hex(0xF2B98A))
      .Mark(Box({-9, -9}, {9, 9}, 2).Turned(-35), Cream)
      .Mark((Circle({-4, -4}, 1.8f) | Circle({4, -4}, 1.8f) | Circle({-4, 4}, 1.8f) |
             Circle({4, 4}, 1.8f))
                .Turned(-35),
            Hex(0xC98A5C));
  // The red column uses the same centre for its bulb and the same turn as the glass, which leaves
  // a white rim of 4 units around the bulb.
  Icon("thermometer")
      .Part((Box({-6, -12}, {6, 28}, 6) | Circle({0, -17}, 11)).Turned(30), White)
      .Mark((Box({-2.5f, -12}, {2.5f, 14}, 2) | Circle({0, -17}, 7)).Turned(30), Red);
  Bottle("syrup", Hex(0xB05BD6), White, Circle({0, 0}, 7) | Circle({6, 7}, 3), Hex(0xB05BD6));
  // The loose end is drawn first and shares its lower edge, y = -24, with the roll, so it seems to
  // unwind from below.
  Icon("bandage")
      .Part(Box({2, -24}, {29, -12}, 2), White)
      .Part(Circle({-4, 0}, 24), White)
      .Mark(Circle({-4, 0}, 17) - Circle({-4, 0}, 14), Grey)
      .Mark(Circle({-4, 0}, 9) - Circle({-4, 0}, 6), Grey);
  Icon("eye-drops")
      .Part(Polygon({{0, 26}, {-15, -6}, {15, -6}}, 1) | Circle({0, -10}, 16), Hex(0x5EC5F5))
      .Mark(Circle({0, -9}, 9), White)
      .Mark(Circle({0, -9}, 4.5f));
  // The cream fold comes last, to cover the upper end of the yellow stripe.
  Icon("blanket")
      .Part(Box({-26, -22}, {26, 20}, 7), Red)
      .Mark(Box({-26, -4}, {26, 4}) | Box({-4, -22}, {4, 20}), Yellow)
      .Part(Box({-26, 8}, {26, 22}, 6), Cream);
  Icon("sun-lamp")
      .Part(Line({{0, -24}, {0, 4}}, 6) | Box({-16, -28}, {16, -20}, 3), Brown)
      .Part(Circle({0, 8}, 17), Yellow)
      .Mark(Arc({0, 9}, 9, 3, 115, 245))
      .Mark(Circle({-6, 12}, 2.4f) | Circle({6, 12}, 2.4f));
  Bottle("star-medicine", Hex(0x4D7DF2), Yellow, Star({0, 0}, 11, 1), Orange);
});
