/*
 * Draws a speech bubble whose tail is joined to it before the outline is made.
 */
#include "icon.h"

using namespace shapes;

static const IconSet talk([] {
  Icon("talk")
      .Part(Box({-25, -12}, {25, 22}, 14) | Polygon({{-14, -6}, {-17, -25}, {4, -10}}, 2), White)
      .Mark(Circle({-12, 5}, 4) | Circle({0, 5}, 4) | Circle({12, 5}, 4), Blue);
});
