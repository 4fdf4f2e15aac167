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

void CutsceneController::Arrive() {
  using namespace engine;
  const auto* eyes = Common::Managers::Manager::Get<CutScenesManager>().PlayersCamera();
  if (!eyes || arrival <= 0 || home_ == Way::Blocked) return;
  Object& camera = lens->Owner();
  const vec3 end = eyes->Owner().Position(), way = end - camera.Position();
  if (home_ == Way::Unknown) {
    const bool blocked = Physics::Sweep(Physics::Sphere{end, 0.15f}, -way, glm::length(way),
                                        {Layer::Mask(Layer::Terrain), Triggers::Ignored})
                             .has_value();
    home_ = blocked ? Way::Blocked : Way::Free;
    if (blocked) return;
    fieldOfView_ = lens->fieldOfView;
  }
  camera.SetPosition(camera.Position() + way * arrival);
  camera.SetRotation(glm::slerp(camera.Rotation(), eyes->Owner().Rotation(), arrival));
  lens->fieldOfView = glm::mix(fieldOfView_, eyes->fieldOfView, arrival);
}

void CutsceneController::OnLateFrame() {
  vec3 place = cameraParent->Position();
  RiseOverLand(place);
  lens->Owner().SetPosition(place);
  lens->Owner().LookAt(target->Position());
  Arrive();
}

}  // namespace Gameplay
