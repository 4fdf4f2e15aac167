/*
 * Converts between an area's laid-out rectangle and the screen, and reads and prints edges and
 * anchors. The owner's matrix links the two spaces: its columns give the area's axes and pivot in
 * pixels.
 */
#include "engine/canvas/area.h"

#include "engine/canvas/canvas.h"

namespace engine {

REGISTER_COMPONENT(Area)

vec2 Area::Size() const {
  // A negative size means that there was no layout yet. If the update sets none either, the caller
  // gets 0 instead of -1.
  if (laidOut_.x < 0) Canvas::Update();
  return glm::max(laidOut_, vec2(0));
}

Rect Area::OnScreen() const {
  Rect inside = Inside();
  const mat4& matrix = Owner().Matrix();
  vec2 center = vec2(matrix * vec4(inside.Center(), 0, 1));
  vec2 half = inside.Size() * 0.5f;
  // Both axes add their extents, so a 300 x 80 area turned by 90 degrees at scale 1 covers 80 x
  // 300 pixels.
  vec2 screenHalf = glm::abs(vec2(matrix[0])) * half.x + glm::abs(vec2(matrix[1])) * half.y;
  return {center - screenHalf, center + screenHalf};
}

vec2 Area::FromScreen(vec2 pixel) const {
  const mat4& matrix = Owner().Matrix();
  vec2 x(matrix[0]), y(matrix[1]), from = pixel - vec2(matrix[3]);
  // The determinant of the two axes, for Cramer's rule below. With axes (2, 0) and (0, 2), a pixel
  // 10 to the right of the pivot gives 20 / 4 = 5 units.
  float area = x.x * y.y - x.y * y.x;
  if (area == 0) return vec2(INFINITY);  // an area of zero size on the screen contains no position
  return vec2(from.x * y.y - from.y * y.x, x.x * from.y - x.y * from.x) / area;
}

bool Area::Contains(vec2 pixel) const { return Inside().Contains(FromScreen(pixel)); }

void Area::SetOffsets(vec2 lower, vec2 upper) {
  margin = {};
  size = upper - lower;
  // Puts the lower corner at `lower`: offsets (10, 20) and (-30, -20) give the size (-40, -40)
  // and, with a centred pivot, the position (-10, 0).
  position = lower + pivot * size;
}

bool Value<Edges>::Read(std::string_view text, Edges& out, ReadContext&) {
  float edges[4];
  if (ReadNumbers(text, edges, 1))
    out = edges[0];
  else if (ReadNumbers(text, edges, 4))
    out = {{edges[0], edges[1]}, {edges[2], edges[3]}};
  else
    return false;
  return true;
}
std::string Value<Edges>::Print(const Edges& value) {
  return Value<vec4>::Print({value.low, value.high});
}

bool Value<Anchor>::Read(std::string_view text, Anchor& out, ReadContext&) {
  float corners[4];
  if (ReadNumbers(text, corners, 2))
    out = vec2(corners[0], corners[1]);
  else if (ReadNumbers(text, corners, 4))
    out = {{corners[0], corners[1]}, {corners[2], corners[3]}};
  else
    return false;
  return true;
}
std::string Value<Anchor>::Print(const Anchor& value) {
  return value.min == value.max ? Value<vec2>::Print(value.min)
                                : Value<vec4>::Print({value.min, value.max});
}

}  // namespace engine
