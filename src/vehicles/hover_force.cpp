/*
 * Holds a vehicle up on springs. For each hover point, Lift has Feel measure the distance to
 * ground or water, then pushes the body at that point if the surface is nearer than hoverHeight.
 * Points over nothing get no force, so a vehicle partly over an edge tips.
 */
#include "vehicles/hover_force.h"

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"

using engine::vec3;

std::optional<float> WaterBelow(vec3 from, float reach) {
  using Dunmarl::Engine;
  for (float depth = 0; depth < reach + 1; ++depth) {
    auto cell = Engine::PositionToVoxelInfo(from - engine::Up * depth);
    if (!cell || cell.GetVoxel() != Engine::usefulIDs.waterBlockID) continue;
    // Climbs to the topmost water cell of the column, so a start under water gives a negative
    // distance: from y 5 with the top cell at 7, it is 5 - 7 - 0.5 = -2.5.
    for (auto above = cell.Next(Dunmarl::Direction::up);
         above && above.GetVoxel() == Engine::usefulIDs.waterBlockID;
         above = above.Next(Dunmarl::Direction::up))
      cell = above;
    return from.y - cell.Position().y - 0.5f;
  }
  return std::nullopt;
}

/// Returns the distance from `from` down to the ground, or `reach` if there is none within it.
static float GroundBelow(vec3 from, float reach, const engine::Object& vehicle) {
  using namespace engine;
  constexpr LayerMask solid = Layer::Mask(Layer::Default) | Layer::Mask(Layer::Terrain) |
                              Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  constexpr float RayStart = 1;  // units above `from`, which may be inside the next stair already
  const auto ground = Physics::Ray(from + Up * RayStart, -Up, reach + RayStart,
                                   {solid, Triggers::Ignored, &vehicle});
  return ground ? std::max(ground->distance - RayStart, 0.0f) : reach;
}

void HoverPoint::Feel(const engine::Object& vehicle, vec3 ahead) {
  const vec3 from = vehicle.ToWorld(at);
  below = GroundBelow(from, hoverHeight, vehicle);
  const auto water = WaterBelow(from, below);
  // Water counts only above the ground just found, so water beneath a floor is ignored.
  onWater = water && *water < below;
  if (onWater) below = std::max(*water, 0.0f);
  if (Carried() && ahead != vec3(0))
    below = std::min(below, GroundBelow(from + ahead, hoverHeight, vehicle));
}

int HoverForce::Lift(engine::Body& body, std::span<HoverPoint> points) const {
  const engine::Object& vehicle = body.Owner();
  const vec3 ahead = body.Velocity() * vec3(lookAhead, 0, lookAhead);
  int carried = 0;
  for (HoverPoint& point : points) {
    point.Feel(vehicle, ahead);
    if (!point.Carried()) continue;
    ++carried;
    const vec3 position = vehicle.ToWorld(point.at);
    const float speed =
        (body.Velocity() + glm::cross(body.AngularVelocity(), position - vehicle.Position())).y;
    // With hoverForce 1000 and hoverHeight 2, a distance of 0.5 gives 750. Positive damping adds
    // to this while the point sinks and takes from it while it rises.
    const float push = hoverForce * (1 - point.below / point.hoverHeight) - damping * speed;
    body.AddForceAt(engine::Up * push, position);
  }
  return carried;
}
