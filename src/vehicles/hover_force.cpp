#include "vehicles/hover_force.h"

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"

using engine::vec3;

std::optional<float> WaterBelow(vec3 from, float reach) {
  using Dunmarl::Engine;
  for (float depth = 0; depth < reach + 1; ++depth) {
    auto cell = Engine::PositionToVoxelInfo(from - engine::Up * depth);
    if (!cell || cell.GetVoxel() != Engine::usefulIDs.waterBlockID) continue;
    for (auto above = cell.Next(Dunmarl::Direction::up);
         above && above.GetVoxel() == Engine::usefulIDs.waterBlockID;
         above = above.Next(Dunmarl::Direction::up))
      cell = above;
    return from.y - cell.Position().y - 0.5f;
  }
  return std::nullopt;
}

void HoverPoint::Feel(const engine::Object& vehicle) {
  using namespace engine;
  constexpr LayerMask solid = Layer::Mask(Layer::Default) | Layer::Mask(Layer::Terrain) |
                              Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  constexpr float RayStart =
      1;  // units above the point, which may be inside the next stair already
  const vec3 from = vehicle.ToWorld(at);
  const auto ground = Physics::Ray(from + Up * RayStart, -Up, hoverHeight + RayStart,
                                   {solid, Triggers::Ignored, &vehicle});
  below = ground ? std::max(ground->distance - RayStart, 0.0f) : hoverHeight;
  const auto water = WaterBelow(from, below);
  onWater = water && *water < below;
  if (onWater) below = std::max(*water, 0.0f);
}

int HoverForce::Lift(engine::Body& body, std::span<HoverPoint> points) const {
  const engine::Object& vehicle = body.Owner();
  int carried = 0;
  for (HoverPoint& point : points) {
    point.Feel(vehicle);
    if (!point.Carried()) continue;
    ++carried;
    const vec3 position = vehicle.ToWorld(point.at);
    const float speed =
        (body.Velocity() + glm::cross(body.AngularVelocity(), position - vehicle.Position())).y;
    const float push = hoverForce * (1 - point.below / point.hoverHeight) - damping * speed;
    body.AddForceAt(engine::Up * push, position);
  }
  return carried;
}
