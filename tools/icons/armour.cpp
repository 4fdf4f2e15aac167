/*
 * Draws a vest from one closed outline, with pockets and a seam laid over it.
 */
#include "icon.h"

using namespace shapes;

static const IconSet armour([] {
  // The right half mirrors the left point by point, so a change to one x or y must be repeated on
  // the other side.
  const auto torso = Polygon({{-20, -26},
                              {-20, 4},
                              {-14, 10},
                              {-14, 26},
                              {-6, 26},
                              {0, 16},
                              {6, 26},
                              {14, 26},
                              {14, 10},
                              {20, 4},
                              {20, -26}},
                             2);
  Icon("vest")
      .Part(torso, Blue)
      .Mark(Box({-16, -10}, {-3, 0}, 2) | Box({3, -10}, {16, 0}, 2), Darker(Blue, 0.25f))
      .Mark(Line({{0, 14}, {0, -24}}, 2), White);
});
