/*
 * Describes two icons, a folded map and a camera, as coloured distance-field shapes with y
 * pointing up.
 */
#include "icon.h"

using namespace shapes;

static const IconSet worlds([] {
  // Polygon grows by its rounding of 2, so the panels reach x = -25 and 25 and overlap at the
  // folds.
  Icon("map")
      .Part(Polygon({{-23, 16}, {-8, 21}, {-8, -16}, {-23, -21}}, 2), Cream)
      .Part(Polygon({{23, 21}, {8, 16}, {8, -21}, {23, -16}}, 2), Cream)
      .Part(Polygon({{-8, 21}, {8, 16}, {8, -21}, {-8, -16}}, 2), Hex(0xF6DFB0))
      .Mark(Line({{-18, -9}, {-14, -4}}, 3.5f) | Line({{-9, -2}, {-3, -3}}, 3.5f) |
                Line({{2, -1}, {7, 3}}, 3.5f),
            Red)
      .Mark(Line({{12, 5}, {19, 12}}, 4) | Line({{12, 12}, {19, 5}}, 4), Red);
  // Box keeps its rounding inside the given corners, so the body also spans exactly -25 to 25.
  Icon("camera")
      .Part(Box({-11, 8}, {11, 21}, 4), Grey)
      .Part(Box({-25, -19}, {25, 14}, 6), Hex(0x6C7FB0))
      .Part(Circle({0, -3}, 12), White)
      .Mark(Circle({0, -3}, 8), Blue)
      .Mark(Circle({-3, 0}, 2.5f), White)
      .Mark(Circle({18, 7}, 2.8f), Yellow);
});
