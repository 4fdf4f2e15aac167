#include "vehicles/road/tank.h"

#include "engine/core/clock.h"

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
  if (sits) view().Orbit(Owner(), cameraPivot, cameraConfig);
}

void Tank::OnFrame() {
  HoverCar::OnFrame();
  if (isInUse()) UpdateTracks();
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
