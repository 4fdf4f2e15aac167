/*
 * Registers a function that draws a cup on a brown base; main runs it once the folder is set.
 */
#include "icon.h"

using namespace shapes;

static const IconSet achievements([] {
  // The cup is drawn later and hides the inner half of both rings.
  const Shape handles = (Circle({-14, 9}, 11) - Circle({-14, 9}, 5.5f)) |
                        (Circle({14, 9}, 11) - Circle({14, 9}, 5.5f));
  Icon("trophy")
      .Part(handles, Orange)
      .Part(Box({-4, -18}, {4, 0}), Orange)
      .Part(Box({-14, -26}, {14, -17}, 3), Brown)
      .Part(Polygon({{-15, 23}, {15, 23}, {12, 3}, {4, -7}, {-4, -7}, {-12, 3}}, 2), Yellow)
      .Mark(Star({0, 9}, 9, 1), White);
});
