#include "engine/graphics/line.h"

#include "engine/core/clock.h"
#include "engine/graphics/billboard.h"

namespace engine {

REGISTER_COMPONENT(LineRenderer)
REGISTER_COMPONENT(TrailRenderer)

namespace {

struct BandPoint {
  vec3 position;
  float along;  // 0 at the start .. 1 at the end
};

/// Fills the mesh with a band through `count` points, given by at(index).
template <class Renderer, class At>
void BuildBand(Mesh& mesh, const Renderer& look, std::size_t count, const At& at,
               const Viewer& viewer) {
  SetQuadCount(mesh, count - 1);
  vec3 side{0};
  for (std::size_t i = 0; i < count; ++i) {
    BandPoint point = at(i);
    vec3 way = at(std::min(i + 1, count - 1)).position - at(i ? i - 1 : 0).position;
    vec3 toEye = viewer.ToEye(point.position);
    vec3 across = Normalized(glm::cross(way, toEye));
    if (across != vec3(0)) side = across;
    vec3 reach = side * (Lerp(look.startWidth, look.endWidth, point.along) / 2);
    Color color = Lerp(look.startColor, look.endColor, point.along);
    Vertex left{point.position + reach, Normalized(toEye), {point.along, 1}, {}, color};
    Vertex right{point.position - reach, Normalized(toEye), {point.along, 0}, {}, color};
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
  Clear();
}

void TrailRenderer::OnLateFrame() {
  double now = Clock::Time();
  if (emitting) {
    // The last place is the object's own; it stays behind once it is far enough from the others.
    Place here{Owner().Position(), now};
    if (!drawing_) way_.clear();
    if (way_.size() < 2 || glm::distance(way_.end()[-2].position, here.position) >= minDistance)
      way_.push_back(here);
    else
      way_.back() = here;
  }
  drawing_ = emitting;
  // The oldest place is kept while the one after it is seen, so that the end moves smoothly.
  auto seen = std::find_if(way_.begin(), way_.end(),
                           [&](const Place& place) { return now - place.passed < time; });
  if (seen == way_.end())
    way_.clear();
  else if (seen - way_.begin() > 1)
    way_.erase(way_.begin(), seen - 1);
}

Bounds TrailRenderer::WorldBounds() const {
  return BoundsOf(way_, std::max(startWidth, endWidth),
                  [](const Place& place) { return place.position; });
}

void TrailRenderer::Draw(const Camera& camera, DrawList& list) {
  if (way_.size() < 2) return;
  double now = Clock::Time();
  auto age = [&](const Place& place) { return static_cast<float>(now - place.passed) / time; };
  BuildBand(
      mesh_, *this, way_.size(),
      [&](std::size_t i) {
        const Place& place = way_[way_.size() - 1 - i];
        float passed = age(place);
        if (passed <= 1 || i == 0) return BandPoint{place.position, Clamp01(passed)};
        const Place& newer = way_[way_.size() - i];
        float part = (1 - age(newer)) / (passed - age(newer));
        return BandPoint{glm::mix(newer.position, place.position, part), 1};
      },
      Viewer(camera));
  list.Add(mesh_, 0, MaterialOf(*this), mat4(1));
}

}  // namespace engine
