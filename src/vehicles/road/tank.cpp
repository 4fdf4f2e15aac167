#include "vehicles/road/tank.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"
#include "voxel/types/voxel.h"

REGISTER_COMPONENT(Tank)

void Tank::OnCreated() {
  HoverCar::OnCreated();
  UpdateTracks();
}

void Tank::Drive() {
  HoverCar::Drive();
  const bool grounded = std::ranges::any_of(hoverPoints, &HoverPoint::Carried);
  if (grounded && std::abs(GetForwardVelocity()) <= turringMinimum)
    Turn(steering().y < 0 ? -steering().x : steering().x);
}

void Tank::OnDriver(bool sits) {
  // A parked tank needs more room than a driven one. If its nose is at a step, it would stand up on
  // its tail if it could tilt.
  constexpr float NearlyLevel = 0.98f;  // the least height of the up axis of a tank on flat ground
  body().frozenRotation = {.x = !sits, .z = !sits};
  if (!sits && Owner().Up().y > NearlyLevel) Owner().SetAngles({0, Owner().Angles().y, 0});
  if (sits) view().Orbit(Owner(), cameraPivot, cameraConfig);
}

void Tank::OnFrame() {
  HoverCar::OnFrame();
  if (!isInUse()) return;
  UpdateTracks();
  if (steering().x != 0 || steering().y != 0) BreakTrees();
}

static bool IsLeaves(const Dunmarl::VoxelInfo& cell) {
  const Dunmarl::Voxel& block = cell.GetVoxelType();
  return block.blockCategory == Dunmarl::Category::organic &&
         block.VTransparency == Dunmarl::Transparency::semiTransparent;
}

/// True for leaves, and for a trunk that has leaves on top. A wall that somebody built of trunks is
/// no tree.
static bool IsTree(Dunmarl::VoxelInfo cell) {
  const std::uint16_t block = cell.GetVoxel();
  if (cell.GetVoxelType().blockCategory != Dunmarl::Category::organic) return false;
  while (cell.GetVoxel() == block && !IsLeaves(cell)) cell = cell.Next(Dunmarl::Direction::up);
  return IsLeaves(cell);
}

/// Breaks the parts of trees that touch the tank or are in its way, as digging does. Otherwise it
/// would get stuck among them.
void Tank::BreakTrees() const {
  // The space that is cleared, in the tank's space. It begins above the steps that the tank climbs.
  constexpr engine::vec3 Low{-1.2f, -0.8f, -1.6f}, High{1.2f, 1.2f, 1.6f};
  constexpr float LookAhead = 0.15f;  // seconds by which a block breaks before the tank is there
  constexpr engine::vec3 Points{4, 3, 5};  // along each axis, less than a cell apart
  const engine::vec3 ahead = body().Velocity() * LookAhead;
  for (float x = 0; x < Points.x; ++x)
    for (float y = 0; y < Points.y; ++y)
      for (float z = 0; z < Points.z; ++z) {
        const engine::vec3 point = Low + (High - Low) * engine::vec3(x, y, z) / (Points - 1.0f);
        const auto cell = Dunmarl::Engine::PositionToVoxelInfo(Owner().ToWorld(point) + ahead);
        if (IsTree(cell)) Dunmarl::Voxel::DestroyBlock(cell);
      }
}

void Tank::UpdateTracks() {
  const float forwardSpeed = GetForwardVelocity(), turning = body().AngularVelocity().y;
  UpdateTrack(*leftTrack, leftTravelled_, forwardSpeed - turning * leftTrack->LocalPosition().x);
  UpdateTrack(*rightTrack, rightTravelled_, forwardSpeed - turning * rightTrack->LocalPosition().x);
}

/// Places the links of a track. They run forwards above, around the first wheel, backwards on the
/// ground and around the last wheel.
void Tank::UpdateTrack(engine::Object& track, float& travelled, float speed) {
  constexpr float Pi = 3.14159265f;
  const float bend = Pi * trackRadius, half = trackLength + bend;
  travelled = std::fmod(travelled + speed * engine::Clock::Delta(), 2 * half);
  const auto links = track.Children();
  for (std::size_t i = 0; i < links.size(); ++i) {
    float at = std::fmod(travelled + 2 * half * (1 + float(i) / float(links.size())), 2 * half);
    const float side = at < half ? 1 : -1;  // 1 above the wheels, -1 on the ground
    if (at >= half) at -= half;
    const float turned = std::max(at - trackLength, 0.0f) / trackRadius;
    const float along =
        std::min(at, trackLength) - trackLength / 2 + trackRadius * std::sin(turned);
    links[i]->SetLocalPosition(side * engine::vec3(0, trackRadius * std::cos(turned), along));
    links[i]->SetLocalAngles({glm::degrees(turned) + (side > 0 ? 0 : 180), 0, 0});
  }
}
