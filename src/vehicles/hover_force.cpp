#include "vehicles/hover_force.h"

#include "engine/bodies/physics.h"
#include "voxel/core/engine.h"

using engine::vec3;

namespace {
/// How far the water's surface is below a point; less than nothing in it. None without water.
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

void Feel(HoverPoint& point, const engine::Object& vehicle) {
  using namespace engine;
  constexpr LayerMask solid = Layer::Mask(Layer::Default) | Layer::Mask(Layer::Terrain) |
                              Layer::Mask(Layer::ChunkExtensions) | Layer::Mask(Layer::Doors);
  constexpr float Over = 1;  // a point may be within the next step of a stair already
  const vec3 from = vehicle.ToWorld(point.at);
  const auto ground = Physics::Ray(from + Up * Over, -Up, point.hoverHeight + Over,
                                   {solid, Triggers::Ignored, &vehicle});
  point.below = ground ? std::max(ground->distance - Over, 0.0f) : point.hoverHeight;
  const auto water = WaterBelow(from, point.below);
  point.onWater = water && *water < point.below;
  if (point.onWater) point.below = std::max(*water, 0.0f);
}
}  // namespace

int HoverForce::Lift(engine::Body& body, std::span<HoverPoint> points) const {
  const engine::Object& vehicle = body.Owner();
  int carried = 0;
  for (HoverPoint& point : points) {
    Feel(point, vehicle);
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
