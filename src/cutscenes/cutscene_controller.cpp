#include "cutscenes/cutscene_controller.h"

#include "cutscenes/cut_scenes_manager.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"

namespace Gameplay {

REGISTER_COMPONENT(CutsceneController)

using engine::vec3;

namespace {
// The y index of the uppermost chunks, the cubes of blocks that the world consists of.
constexpr int HighestChunk = 7;
// The camera stays at least this many units above the blocks below it.
constexpr float MinHeight = 1.3f;

/// Returns the height of the highest block's top in a column, or 0 if no block is loaded there.
float ColumnTop(int x, int z) {
  using Dunmarl::Engine;
  const int side = Engine::ChunkSideLength;
  for (int up = HighestChunk; up >= 0; --up) {
    const Dunmarl::Index position{x, up * side, z};
    const auto* chunk = Engine::PositionToChunk(position.ToVector3());
    if (!chunk) continue;
    const Dunmarl::Index corner = chunk->ChunkIndex * side;
    for (int y = side - 1; y >= 0; --y)
      if (chunk->GetVoxelSimple(x - corner.x, y, z - corner.z)) return float(position.y + y) + 0.5f;
  }
  return 0;
}

float MaxTopAround(vec3 position, int radius, int step) {
  const int x = int(std::lround(position.x)), z = int(std::lround(position.z));
  float highest = 0;
  for (int dx = -radius; dx <= radius; dx += step)
    for (int dz = -radius; dz <= radius; dz += step)
      highest = std::max(highest, ColumnTop(x + dx, z + dz));
  return highest;
}
}  // namespace

void CutsceneController::RiseOverLand(vec3& position) {
  // The camera flies above all blocks that are at most this many cells away to the side. So it
  // rises before it reaches an obstacle, and sinks only some way behind it.
  constexpr int Margin = 8;
  // The camera rises and sinks faster if this is higher.
  constexpr float SmoothingSpeed = 2.2f;
  const float targetLift =
      std::max(MaxTopAround(position, Margin, 2) + clearance - position.y, 0.0f);
  if (lift_ < 0) lift_ = targetLift;
  lift_ += (targetLift - lift_) * (1 - std::exp(-SmoothingSpeed * engine::Clock::Delta()));
  position.y = std::max(position.y + lift_, MaxTopAround(position, 1, 1) + MinHeight);
}

void CutsceneController::StayInSight(vec3& position) const {
  using namespace engine;
  const vec3 from = target->Position(), offset = position - from;
  if (auto hit = Physics::Sweep(Physics::Sphere{from, 0.2f}, offset, glm::length(offset),
                                {Layer::Mask(Layer::Terrain), Triggers::Ignored}))
    position = from + glm::normalize(offset) * hit->distance;
}

/// Searches for a position above all surrounding blocks from which the camera can move to `eyes` in
/// a straight line.
std::optional<vec3> CutsceneController::FindDescentStart(const engine::Object& eyes) {
  using namespace engine;
  // The distances from `eyes`, in units, between which the position is searched.
  constexpr float MinDistance = 12, MaxDistance = 45;
  const vec3 end = eyes.Position();
  const float above = MaxTopAround(end, 14, 2) + 1.5f - end.y;
  for (float pitch : {20, 35, 50, 65, 80, 90})
    for (float yaw : {0, 30, -30, 60, -60, 100, -100, 140, -140, 180}) {
      const vec3 direction = FromEuler({pitch, eyes.Angles().y + yaw, 0}) * -Forward;
      const float length = std::max(above / direction.y, MinDistance);
      if (length < MaxDistance && !Physics::Sweep(Physics::Sphere{end, 0.15f}, direction, length,
                                                  {Layer::Mask(Layer::Terrain), Triggers::Ignored}))
        return end + direction * length;
    }
  return {};
}

void CutsceneController::Arrive() {
  const auto* player = Common::Managers::Manager::Get<CutScenesManager>().PlayersCamera();
  if (!player || arrival <= 0) return;
  const engine::Object& eyes = player->Owner();
  if (!std::exchange(arrives_, true)) descentStart_ = FindDescentStart(eyes);
  if (!descentStart_) return;
  engine::Object& camera = lens->Owner();
  const float toDescentStart = glm::smoothstep(0.0f, 0.6f, arrival),
              toPlayer = glm::smoothstep(0.4f, 1.0f, arrival);
  vec3 position = glm::mix(camera.Position(), *descentStart_, toDescentStart);
  position.y = std::max(position.y, MaxTopAround(position, 1, 1) + MinHeight);
  camera.SetPosition(glm::mix(position, eyes.Position(), toPlayer));
  camera.LookAt(target->Position());
  camera.SetRotation(glm::slerp(camera.Rotation(), eyes.Rotation(), toPlayer));
  fieldOfViewBlend_.Widen(*lens, toPlayer * (player->fieldOfView - Lens::Of(*lens).Base()));
}

void CutsceneController::OnLateFrame() {
  vec3 position = cameraParent->Position();
  clearance > 0 ? RiseOverLand(position) : StayInSight(position);
  lens->Owner().SetPosition(position);
  lens->Owner().LookAt(target->Position());
  Arrive();
}

}  // namespace Gameplay
