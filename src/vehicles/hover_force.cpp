#include "vehicles/hover_force.h"

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"

using engine::vec3;

std::optional<float> WaterBelow(vec3 from, float reach) {
  using Dunmarl::Engine;
  for (float way = 0; way < reach + 1; ++way) {
    auto cell = Engine::PositionToVoxelInfo(from - engine::Up * way);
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
  constexpr float Over = 1;  // a point may be within the next step of a stair already
  const vec3 from = vehicle.ToWorld(at);
  const auto ground =
      Physics::Ray(from + Up * Over, -Up, hoverHeight + Over, {solid, Triggers::Ignored, &vehicle});
  below = ground ? std::max(ground->distance - Over, 0.0f) : hoverHeight;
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
    const vec3 place = vehicle.ToWorld(point.at);
    const float speed =
        (body.Velocity() + glm::cross(body.AngularVelocity(), place - vehicle.Position())).y;
    const float push = hoverForce * (1 - point.below / point.hoverHeight) - damping * speed;
    body.AddForceAt(engine::Up * push, place);
  }
  return carried;
}
