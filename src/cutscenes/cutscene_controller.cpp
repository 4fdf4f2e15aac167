#include "cutscenes/cutscene_controller.h"

#include "cutscenes/cut_scenes_manager.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"

namespace Gameplay {

REGISTER_COMPONENT(CutsceneController)

using engine::vec3;

namespace {
constexpr int HighestChunk = 7;
constexpr float Room = 1.3f;  // that it always has below

/// Height of the highest block of a column, 0 if there is none or it isn't loaded.
float TopOf(int x, int z) {
  using Dunmarl::Engine;
  const int side = Engine::ChunkSideLength;
  for (int up = HighestChunk; up >= 0; --up) {
    const Dunmarl::Index place{x, up * side, z};
    const auto* chunk = Engine::PositionToChunk(place.ToVector3());
    if (!chunk) continue;
    const Dunmarl::Index corner = chunk->ChunkIndex * side;
    for (int y = side - 1; y >= 0; --y)
      if (chunk->GetVoxelSimple(x - corner.x, y, z - corner.z)) return float(place.y + y) + 0.5f;
  }
  return 0;
}

float HighestAround(vec3 place, int reach, int step) {
  const int x = int(std::lround(place.x)), z = int(std::lround(place.z));
  float highest = 0;
  for (int dx = -reach; dx <= reach; dx += step)
    for (int dz = -reach; dz <= reach; dz += step)
      highest = std::max(highest, TopOf(x + dx, z + dz));
  return highest;
}
}  // namespace

void CutsceneController::RiseOverLand(vec3& place) {
  // It begins to rise well before it is there, and never dives right behind a tree.
  constexpr int Foresight = 8;
  constexpr float RisesASecond = 2.2f;
  const float wanted = std::max(HighestAround(place, Foresight, 2) + clearance - place.y, 0.0f);
  if (lift_ < 0) lift_ = wanted;
  lift_ += (wanted - lift_) * (1 - std::exp(-RisesASecond * engine::Clock::Delta()));
  place.y = std::max(place.y + lift_, HighestAround(place, 1, 1) + Room);
}

void CutsceneController::StayInSight(vec3& place) const {
  using namespace engine;
  const vec3 from = target->Position(), way = place - from;
  if (auto hit = Physics::Sweep(Physics::Sphere{from, 0.2f}, way, glm::length(way),
                                {Layer::Mask(Layer::Terrain), Triggers::Ignored}))
    place = from + glm::normalize(way) * hit->distance;
}

/// A place above all that stands around, from where a straight way leads down to the eyes.
std::optional<vec3> CutsceneController::FindDescentStart(const engine::Object& eyes) {
  using namespace engine;
  constexpr float Nearest = 12, Farthest = 45;
  const vec3 end = eyes.Position();
  const float above = HighestAround(end, 14, 2) + 1.5f - end.y;
  for (float up : {20, 35, 50, 65, 80, 90})
    for (float aside : {0, 30, -30, 60, -60, 100, -100, 140, -140, 180}) {
      const vec3 way = FromEuler({up, eyes.Angles().y + aside, 0}) * -Forward;
      const float length = std::max(above / way.y, Nearest);
      if (length < Farthest && !Physics::Sweep(Physics::Sphere{end, 0.15f}, way, length,
                                               {Layer::Mask(Layer::Terrain), Triggers::Ignored}))
        return end + way * length;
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
  const float toGate = glm::smoothstep(0.0f, 0.6f, arrival),
              home = glm::smoothstep(0.4f, 1.0f, arrival);
  vec3 place = glm::mix(camera.Position(), *descentStart_, toGate);
  place.y = std::max(place.y, HighestAround(place, 1, 1) + Room);
  camera.SetPosition(glm::mix(place, eyes.Position(), home));
  camera.LookAt(target->Position());
  camera.SetRotation(glm::slerp(camera.Rotation(), eyes.Rotation(), home));
  fieldOfViewBlend_.Widen(*lens, home * (player->fieldOfView - Lens::Of(*lens).Base()));
}

void CutsceneController::OnLateFrame() {
  vec3 place = cameraParent->Position();
  clearance > 0 ? RiseOverLand(place) : StayInSight(place);
  lens->Owner().SetPosition(place);
  lens->Owner().LookAt(target->Position());
  Arrive();
}

}  // namespace Gameplay
