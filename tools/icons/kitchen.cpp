/*
 * Draws the pictures for the kitchen: a chef, the parts of an order's display and three faces. The
 * faces share a helper that varies the colour, mouth and brows.
 */
#include "icon.h"

using namespace shapes;

// Raises the outer ends of the brows by `brows` units: with 5 they fall from 16 to 11 towards the
// nose, which looks angry. With 0 there are none.
static void Face(const std::string& name, Color color, const Shape& mouth, float brows) {
  // A named object is needed here: it is saved when the function ends, after the optional brows
  // are added.
  Icon face(name);
  face.Part(Circle({0, 0}, 25), color)
      .Mark(Circle({-9, 4}, 3.6f) | Circle({9, 4}, 3.6f))
      .Mark(mouth);
  if (brows > 0)
    face.Mark(Line({{-15, 11 + brows}, {-5, 11}}, 3) | Line({{15, 11 + brows}, {5, 11}}, 3));
}

static const IconSet kitchen([] {
  Icon("chef")
      .Part(Circle({0, -8}, 18), Skin)
      .Part(Circle({-12, 15}, 9) | Circle({12, 15}, 9) | Circle({0, 19}, 11) |
                Box({-14, 2}, {14, 14}, 2),
            White)
      .Mark(Circle({-7, -7}, 2.8f) | Circle({7, -7}, 2.8f))
      .Mark(Arc({-4, -14}, 4, 3, 300, 420) | Arc({4, -14}, 4, 3, 300, 420), Brown);
  Icon("order").Part(Circle({0, 0}, 28), White);
  // The ring of a timer. The game tints it, and shortens it as the time runs out.
  Icon("ring").Mark(Circle({0, 0}, 27) - Circle({0, 0}, 20), White);
  // The yellow ring is narrower than the white one by 2 units on both sides, which leaves a white
  // border.
  Icon("next")
      .Mark(Circle({0, 0}, 30) - Circle({0, 0}, 21), Clear(White, 0.95f))
      .Mark(Circle({0, 0}, 28) - Circle({0, 0}, 23), Yellow);
  Face("face-happy", Yellow, Arc({0, -3}, 11, 3.5f, 115, 245), 0);
  Face("face-restless", Orange, Line({{-8, -10}, {8, -10}}, 3.5f), 0);
  Face("face-angry", Red, Arc({0, -17}, 9, 3.5f, 300, 420), 5);
});
