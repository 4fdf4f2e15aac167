/*
 * Draws a steering wheel and a whistle.
 */
#include "icon.h"

using namespace shapes;

static const IconSet vehicles([] {
  // The spokes end at 20 units, within the rim, which spans 17 to 25.
  Icon("steering-wheel")
      .Part((Circle({0, 0}, 25) - Circle({0, 0}, 17)) | Line({{-20, 2}, {20, 2}}, 7) |
                Line({{0, 0}, {0, -20}}, 7) | Circle({0, 1}, 8),
            Red)
      .Mark(Circle({0, 1}, 4), White);
  // The hole and the slot are subtracted after the union, so they cut through both the chamber and
  // the mouthpiece.
  Icon("whistle")
      .Part((Circle({-8, -7}, 15) | Box({-8, -2}, {24, 8}, 2)) - Circle({-8, -7}, 6) -
                Box({5, 3}, {11, 9}),
            White)
      .Part(Line({{-2, 15}, {-5, 22}}, 4) | Line({{8, 16}, {8, 24}}, 4) |
                Line({{18, 15}, {21, 22}}, 4),
            White);
});
