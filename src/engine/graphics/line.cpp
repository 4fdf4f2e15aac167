/*
 * Builds flat bands of quads that turn towards the camera, for given points and for the path of a
 * moving object. Both Draw methods pass BuildBand a function that yields point i with its
 * fraction, and add the filled mesh in world space. They refill it each time, since its shape
 * depends on the camera. OnLateFrame gathers a trail's points, oldest first, and Draw reads them
 * from the newest end.
 */
#include "engine/graphics/line.h"

#include "engine/core/clock.h"
#include "engine/graphics/billboard.h"

namespace engine {

REGISTER_COMPONENT(LineRenderer)
REGISTER_COMPONENT(TrailRenderer)

namespace {

struct BandPoint {
  vec3 position;
  float fraction;  // how far along the band the point is, from 0 at its start to 1 at its end
};

/// Fills the mesh with a band through `count` points, given by at(index).
template <class Renderer, class At>
void BuildBand(Mesh& mesh, const Renderer& look, std::size_t count, const At& at,
               const Viewer& viewer) {
  // Needs at least two points, since `count` is unsigned and 0 would wrap around; both callers
  // return early otherwise.
  SetQuadCount(mesh, count - 1);
  vec3 side{0};
  for (std::size_t i = 0; i < count; ++i) {
    BandPoint point = at(i);
    vec3 direction = at(std::min(i + 1, count - 1)).position - at(i ? i - 1 : 0).position;
    vec3 toEye = viewer.ToEye(point.position);
    vec3 across = Normalized(glm::cross(direction, toEye));
    // The cross product vanishes if the neighbouring points coincide or the band runs straight at
    // the eye. The last usable side then stands in.
    if (across != vec3(0)) side = across;
    vec3 halfWidth = side * (Lerp(look.startWidth, look.endWidth, point.fraction) / 2);
    Color color = Lerp(look.startColor, look.endColor, point.fraction);
    Vertex left{point.position + halfWidth, Normalized(toEye), {point.fraction, 1}, {}, color};
    Vertex right{point.position - halfWidth, Normalized(toEye), {point.fraction, 0}, {}, color};
    // Point i ends quad i - 1 and starts quad i: point 1 fills vertices 1 and 2, then 4 and 7.
    if (i > 0) {
      mesh.vertices[i * 4 - 3] = left;
      mesh.vertices[i * 4 - 2] = right;
    }
    if (i + 1 < count) {
      mesh.vertices[i * 4] = left;
      mesh.vertices[i * 4 + 3] = right;
    }
  }
  mesh.Changed();
}

template <class Points, class At>
Bounds BoundsOf(const Points& points, float width, const At& position) {
  if (points.size() < 2) return {};
  vec3 low = position(points.front()), high = low;
  for (const auto& point : points) {
    low = glm::min(low, position(point));
    high = glm::max(high, position(point));
  }
  // Half the width is added on every axis, because the band can turn any way.
  return Bounds::Between(low - width / 2, high + width / 2);
}

}  // namespace

Bounds LineRenderer::WorldBounds() const {
  Bounds bounds =
      BoundsOf(points, std::max(startWidth, endWidth), [](vec3 point) { return point; });
  return local && points.size() > 1 ? bounds.Transformed(Owner().Matrix()) : bounds;
}

void LineRenderer::Draw(const Camera& camera, DrawList& list) {
  if (points.size() < 2) return;
  float last = static_cast<float>(points.size() - 1);
  BuildBand(
      mesh_, *this, points.size(),
      [&](std::size_t i) {
        return BandPoint{local ? Owner().ToWorld(points[i]) : points[i],
                         static_cast<float>(i) / last};
      },
      Viewer(camera));
  list.Add(mesh_, 0, MaterialOf(*this), mat4(1));
}

void TrailRenderer::OnDisabled() {
  Renderer::OnDisabled();
  // Without this, a trail that is enabled again elsewhere could stretch from its old place to the
  // new one.
  Clear();
}

void TrailRenderer::OnLateFrame() {
  double now = Clock::Time();
  if (emitting) {
    // The newest point follows the object. It is fixed once it is far enough from the one before.
    TrailPoint newest{Owner().Position(), now};
    if (!wasEmitting_) points_.clear();
    // `points_.end()[-2]` is the last fixed point. With minDistance 0.05, a fixed point at 0 and
    // steps of 0.02, the newest point moves along to 0.04. At 0.06 it stays behind there, and a
    // new one follows the object.
    if (points_.size() < 2 ||
        glm::distance(points_.end()[-2].position, newest.position) >= minDistance)
      points_.push_back(newest);
    else
      points_.back() = newest;
  }
  wasEmitting_ = emitting;
  // One expired point is kept, so that the end of the trail moves smoothly towards the next one.
  auto visible = std::find_if(points_.begin(), points_.end(),
                              [&](const TrailPoint& point) { return now - point.time < time; });
  // With a `time` of 0.5 and points aged 0.7, 0.6 and 0.4, only the first is erased.
  if (visible == points_.end())
    points_.clear();
  else if (visible - points_.begin() > 1)
    points_.erase(points_.begin(), visible - 1);
}

Bounds TrailRenderer::WorldBounds() const {
  return BoundsOf(points_, std::max(startWidth, endWidth),
                  [](const TrailPoint& point) { return point.position; });
}

void TrailRenderer::Draw(const Camera& camera, DrawList& list) {
  if (points_.size() < 2) return;
  double now = Clock::Time();
  // 0 for a new point, 1 for one that has just expired.
  auto age = [&](const TrailPoint& point) { return static_cast<float>(now - point.time) / time; };
  BuildBand(
      mesh_, *this, points_.size(),
      [&](std::size_t i) {
        const TrailPoint& point = points_[points_.size() - 1 - i];
        float pointAge = age(point);
        if (pointAge <= 1 || i == 0) return BandPoint{point.position, Clamp01(pointAge)};
        const TrailPoint& newer = points_[points_.size() - i];
        // The band ends where the age is exactly 1: between ages 0.8 and 1.2 the fraction is 0.5,
        // so halfway.
        float fraction = (1 - age(newer)) / (pointAge - age(newer));
        return BandPoint{glm::mix(newer.position, point.position, fraction), 1};
      },
      Viewer(camera));
  list.Add(mesh_, 0, MaterialOf(*this), mat4(1));
}

}  // namespace engine
