/*
 * Finds the enemies near the middle of the screen that a shot could hit. The boxes of their models
 * are projected to the screen as convex outlines, and those close enough to the middle become
 * candidates. Rays towards the nearest candidates then separate enemies in sight from hidden ones,
 * and those within reach from those too far away. Outline and DistanceTo belong together, as the
 * distance test relies on the direction in which the outline runs.
 */
#include "combat/weapons/crosshair.h"

#include <optional>

#include "common/scene/camera_handle.h"
#include "engine/graphics/renderer.h"
#include "engine/sketch/sketch.h"

REGISTER_COMPONENT(CrosshairTarget)

using engine::vec2, engine::vec3;

namespace Crosshair {

namespace {
/// Draws targets that a shot would hit in red, those out of range in orange, and hidden ones in
/// blue.
const engine::Sketch sketch("aim");

float Cross(vec2 a, vec2 b) { return a.x * b.y - a.y * b.x; }

/// Returns the outline of a box on the screen, or none if a corner of it is behind the camera.
std::optional<std::vector<vec2>> OutlineOf(const engine::Bounds& box,
                                           const engine::Camera& camera) {
  std::vector<vec2> corners;
  for (int corner = 0; corner < 8; ++corner) {
    // Each bit of the number picks the low or high side of one axis: corner 5, binary 101, is (1,
    // 0, 1).
    const vec3 fraction(corner & 1, corner >> 1 & 1, corner >> 2 & 1);
    const vec3 pixel = camera.ToScreen(box.Min() + box.size * fraction);
    if (pixel.z <= 0) return std::nullopt;
    corners.emplace_back(pixel);
  }
  return Outline(std::move(corners));
}

/// Returns the boxes of the enemy's models, or one box around all of them if the enemy isn't near.
std::vector<engine::Bounds> BoxesOf(const engine::Object& enemy, bool near) {
  std::vector<engine::Bounds> boxes;
  for (const auto* model : enemy.GetAllInChildren<engine::Model>()) {
    const engine::Bounds box = model->WorldBounds();
    // An empty box would otherwise stretch the union to wherever it lies.
    if (box.size == vec3(0)) continue;
    if (near || boxes.empty())
      boxes.push_back(box);
    else
      boxes[0] = boxes[0].Union(box);
  }
  return boxes;
}
}  // namespace

// Builds the convex hull in two passes over the sorted points, one for each side. The corners of a
// unit square come out as (0,0), (1,0), (1,1), (0,1). Fewer than three points are returned as they
// are, only sorted.
std::vector<vec2> Outline(std::vector<vec2> points) {
  std::ranges::sort(points, [](vec2 a, vec2 b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
  std::vector<vec2> outline;
  auto addHalf = [&](const auto& sorted) {
    const std::size_t begin = outline.size();
    for (vec2 point : sorted) {
      // Drops the last point while it makes the outline turn the wrong way or run straight on.
      // `begin` keeps the second pass from removing points of the first.
      while (outline.size() >= begin + 2 &&
             Cross(outline.back() - outline.end()[-2], point - outline.back()) <= 0)
        outline.pop_back();
      outline.push_back(point);
    }
    outline.pop_back();  // this point is also the first one of the other half
  };
  if (points.size() < 3) return points;
  addHalf(points);
  std::ranges::reverse(points);
  addHalf(points);
  return outline;
}

float DistanceTo(std::span<const vec2> outline, vec2 point) {
  float nearest = INFINITY;
  bool inside = outline.size() > 2;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const vec2 from = outline[i], edge = outline[(i + 1) % outline.size()] - from;
    // Inside means on the same side of every edge, which holds only for a convex outline in the
    // order that Outline gives.
    inside &= Cross(edge, point - from) >= 0;
    // The nearest place on the edge, from 0 at its start to 1 at its end. The small minimum avoids
    // a division by zero when both ends coincide.
    const float fraction =
        engine::Clamp01(glm::dot(point - from, edge) / std::max(glm::dot(edge, edge), 1e-6f));
    nearest = std::min(nearest, glm::distance(point, from + edge * fraction));
  }
  // For the unit square, (2, 0.5) is 1 away from the right edge, and (0.5, 0.5) gives 0. An empty
  // outline is infinitely far.
  return inside ? 0 : nearest;
}

Found FindTargets(const Aim& aim, float distance, float range) {
  constexpr std::size_t maxRaycasts = 30;
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return {};
  const engine::vec4 area = camera->PixelArea();
  const vec2 middle(area.x + area.z / 2, area.y + area.w / 2);

  std::vector<Target> candidates;
  for (const auto* target : engine::FindAll<CrosshairTarget>()) {
    engine::Object& enemy = target->Owner();
    const float enemyDistance = glm::distance(aim.from, enemy.Position());
    const auto* health = enemy.GetInParents<Health>();
    // Enemies up to twice the weapon's distance are kept, so that outOfRange can be reported. One
    // without Health counts as alive.
    if (enemyDistance > 2 * distance || (health && health->IsDead())) continue;
    for (const engine::Bounds& box : BoxesOf(enemy, enemyDistance <= distance)) {
      const auto outline = OutlineOf(box, *camera);
      // `range` is a fraction of the height of the view: 0.1 allows 100 pixels at a height of
      // 1000.
      if (outline && DistanceTo(*outline, middle) <= range * area.w)
        candidates.push_back({&enemy, box.center, glm::distance(aim.from, box.center)});
    }
  }
  // Sorted before the cut, so that the limited number of rays goes to the nearest boxes.
  std::ranges::sort(candidates, {}, &Target::distance);
  if (candidates.size() > maxRaycasts) candidates.resize(maxRaycasts);

  Found found;
  for (const Target& target : candidates) {
    // One visible box is enough, so an enemy is listed once, by the first of its boxes that was
    // hit.
    if (std::ranges::find(found.hit, target.enemy, &Target::enemy) != found.hit.end()) continue;
    const auto hit = Aim{aim.from, target.point - aim.from}.Ray(target.distance + 1);
    // The first thing on the ray must be the enemy or a part of it; anything else in front hides
    // this box.
    const bool inSight =
        hit && (hit->object == target.enemy || hit->object->IsInside(*target.enemy));
    sketch.Sphere(target.point, 0.3f,
                  {.color = !inSight                    ? engine::Color{0.3f, 0.5f, 1, 1}
                            : hit->distance <= distance ? engine::Color{1, 0.2f, 0.2f, 1}
                                                        : engine::Color{1, 0.6f, 0.1f, 1},
                   .seconds = 0.1f});
    if (!inSight) continue;
    // Compares the point that was hit, not the box's centre, so a large enemy can be in reach
    // although its centre isn't.
    if (hit->distance <= distance)
      found.hit.push_back({target.enemy, hit->point, hit->distance});
    else
      found.outOfRange = found.hit.empty();
  }
  return found;
}

}  // namespace Crosshair
