/*
 * Draws a coin, a ticket and a gem, each as a solid part with flat details on top.
 */
#include "icon.h"

using namespace shapes;

static const IconSet economy([] {
  Icon("coin")
      .Part(Circle({0, 0}, 25), Yellow)
      .Mark(Circle({0, 0}, 18.5f) - Circle({0, 0}, 16), Darker(Orange, 0.1f))
      .Mark(Star({0, -0.5f}, 9.5f, 1.5f), Darker(Orange, 0.1f));
  {
    // The circles are centred on the short edges, so half of each bites into the ticket. They are
    // subtracted before the turn to stay on those edges.
    const Shape notches = Circle({-26, 0}, 6) | Circle({26, 0}, 6);
    Icon("ticket")
        .Part((Box({-26, -16}, {26, 16}, 4) - notches).Turned(20), Orange)
        .Mark((Box({-20, -10.5f}, {20, 10.5f}, 2) - Box({-18, -8.5f}, {18, 8.5f}, 1)).Turned(20),
              Lighter(Orange, 0.5f))
        .Mark(Star({0, 0}, 8, 1.5f).Turned(20), Cream);
  }
  Icon("gem")
      .Part(Polygon({{-14, 19}, {14, 19}, {26, 5}, {0, -24}, {-26, 5}}, 3), Blue)
      .Mark(Polygon({{-8, 16}, {8, 16}, {13, 5}, {-13, 5}}, 1), Lighter(Blue, 0.5f));
});
