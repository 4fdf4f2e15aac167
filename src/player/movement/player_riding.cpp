#include "player/movement/player_riding.h"

#include "player/cameras/camera_3rd_person.h"
#include "player/looks/player_graphic.h"
#include "player/movement/mountable.h"
#include "player/movement/places.h"

namespace Dunmarl {

PlayerRiding::PlayerRiding(engine::Object& player)
    : player_(player),
      capsule_(player.Get<engine::CapsuleMover>()),
      heightOnFoot_(capsule_->height) {}

void PlayerRiding::Begin(Mountable& mount) {
  mount_ = mount;
  if (auto* camera = player_->GetInChildren<Camera3rdPerson>())
    firstPerson_ = Common::Claim(camera->needsFirst);
  mount.MountMob(*player_);
  const float height = mount.GetMountHeight();
  // The capsule grows upwards only: its lower end stays on the ground.
  player_->SetPosition(player_->Position() + engine::Up * (height - capsule_->height) * 0.5f);
  SetHeight(height);
}

void PlayerRiding::End() {
  firstPerson_.Release();
  const float above = MiddleAboveFoot();
  if (Mountable* mount = mount_) mount->Unmount();
  mount_ = nullptr;
  SetHeight(heightOnFoot_);
  player_->SetPosition(PlaceToStand(player_->Position() - engine::Up * above, *player_));
}

/// Moves the player's figure, too, so that its head is at the upper end of the capsule.
void PlayerRiding::SetHeight(float height) {
  capsule_->height = height;
  if (auto* figure = player_->GetInChildren<PlayerGraphic>(engine::Search::All))
    figure->Owner().SetLocalPosition(engine::Up * (height / 2 - heightOnFoot_));
}

}  // namespace Dunmarl
