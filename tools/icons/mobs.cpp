/*
 * Draws a horseshoe and a paw from overlapping simple shapes.
 */
#include "icon.h"

using namespace shapes;

static const IconSet mobs([] {
  // The straight ends start where the half circle stops, at 15 units from the middle, and have its
  // width of 12, so the joints don't show.
  Icon("horseshoe")
      .Part(Arc({0, 4}, 15, 12, -90, 90) | Line({{-15, 4}, {-11, -18}}, 12) |
                Line({{15, 4}, {11, -18}}, 12),
            Yellow)
      .Mark(Circle({-14, -3}, 2.2f) | Circle({14, -3}, 2.2f) | Circle({-12, 12}, 2.2f) |
            Circle({12, 12}, 2.2f));
  Icon("paw")
      .Part(Circle({0, -9}, 13) | Circle({-9, -14}, 8) | Circle({9, -14}, 8), Brown)
      .Part(
          Circle({-20, 3}, 6.5f) | Circle({20, 3}, 6.5f) | Circle({-8, 15}, 7) | Circle({8, 15}, 7),
          Brown);
});
