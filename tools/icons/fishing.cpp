#include "icon.h"

using namespace shapes;

static const IconSet fishing([] {
  Icon("fish")
      .Part(Polygon({{10, 0}, {24, 13}, {20, 0}, {24, -13}}, 2.5f), Orange)
      .Part(Circle({-5, -14}, 27) & Circle({-5, 14}, 27), Orange)
      .Mark(Circle({-15, 3}, 3.2f))
      .Mark(Arc({-14, 0}, 11, 2.5f, 55, 125), Darker(Orange, 0.35f));
});
