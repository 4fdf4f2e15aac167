#include "icon.h"

using namespace shapes;

static const IconSet vehicles([] {
  Icon("steering-wheel")
      .Part((Circle({0, 0}, 25) - Circle({0, 0}, 17)) | Line({{-20, 2}, {20, 2}}, 7) |
                Line({{0, 0}, {0, -20}}, 7) | Circle({0, 1}, 8),
            Red)
      .Mark(Circle({0, 1}, 4), White);
});
