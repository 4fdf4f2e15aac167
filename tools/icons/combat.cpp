#include "icon.h"

using namespace shapes;

static const IconSet combat([] {
  Icon("sword")
      .Part(Polygon({{-5, -6}, {-5, 22}, {0, 28}, {5, 22}, {5, -6}}, 1).Turned(45), Hex(0xDCE8F5))
      .Mark(Line({{0, -4}, {0, 20}}, 2).Turned(45), Grey)
      .Part(Box({-3.5f, -26}, {3.5f, -10}, 3).Turned(45), Brown)
      .Part(Box({-13, -12}, {13, -5}, 3).Turned(45), Yellow);
});
