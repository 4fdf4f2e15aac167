#include "interactive/seat.h"

#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/player.h"

using engine::vec3;

REGISTER_COMPONENT(Seat)

namespace {
/// From the hips of who sits to his feet, if he stood there, and to the middle of his body.
constexpr vec3 ToFeet{0, -0.33f, 0}, ToMiddle{0, 0.42f, 0};
constexpr Carried::Manner Sitting{.place = ToMiddle, .sits = true};
}  // namespace

Seat* Seat::Take(vec3 place, engine::quat rotation) {
  const Player* player = Player::get();
  if (!player || player->Movement().inCutscene() || player->Movement().IsMounted()) return nullptr;
  if (Seat* last = Taken()) last->GetUp();
  engine::Object& object = engine::CreateObject("Seat");
  object.MoveToScene(player->Owner().GetScene());
  object.SetPosition(place);
  object.SetRotation(rotation);
  Seat& seat = object.Add<Seat>();
  if (PlayerGraphic* figure = Player::Figure()) {
    seat.figure_ = figure->Owner();
    seat.feet_ = figure->Owner().LocalPosition();
  }
  seat.sitter_ = Carried::Take(object, Sitting);
  return &seat;
}

Seat* Seat::Taken() {
  Seat* seat = engine::FindFirst<Seat>();
  return seat && seat->sitter_ ? seat : nullptr;
}

void Seat::GetUp() {
  sitter_ = {};
  if (figure_) {
    figure_->SetLocalPosition(feet_);
    figure_->SetLocalRotation(engine::NoTurn);
  }
  engine::Destroy(&Owner());
}

void Seat::Follow(engine::Object& carrier) {
  carrier_ = carrier;
  sitter_ = Carried::Take(carrier, Sitting);
}
void Seat::StandOn(const Dunmarl::VoxelInfo& cell) {
  cell_ = cell;
  block_ = cell.GetVoxel();
}

bool Seat::IsGone() const { return !sitter_ || (block_ && cell_.GetVoxel() != block_); }

void Seat::OnFrame() {
  if (IsGone()) return GetUp();
  const auto& hands = Player::get()->Movement();
  const bool wantsAway = hands.playerInputX != 0 || hands.playerInputY != 0 || hands.jumpPressed;
  if (wantsAway && handsRested_) return GetUp();
  handsRested_ |= !wantsAway;
}

void Seat::OnLateFrame() {
  if (!figure_ || IsGone() || !Player::get()->Movement().IsSitting()) return;
  const engine::Object& seat = carrier_ ? *carrier_ : Owner();
  figure_->SetRotation(seat.Rotation());
  figure_->SetPosition(seat.Position() + seat.Rotation() * ToFeet);
}
