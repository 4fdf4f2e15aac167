#include "interactive/seat.h"

#include "player/looks/player_graphic.h"
#include "player/player.h"

using Dunmarl::PlayerMovement;
using engine::vec3;

REGISTER_COMPONENT(Seat)

namespace {
/// From the hips of who sits to his feet, if he stood there, and to the middle of his body.
constexpr vec3 ToFeet{0, -0.33f, 0}, ToMiddle{0, 0.42f, 0};
}  // namespace

Seat* Seat::Take(vec3 place, engine::quat rotation) {
  PlayerGraphic* figure = Player::Figure();
  auto* sitter = figure ? figure->Owner().GetInParents<PlayerMovement>() : nullptr;
  if (!sitter || sitter->inCutscene() || sitter->IsMounted()) return nullptr;
  if (Seat* last = Taken()) last->GetUp();
  engine::Object& object = engine::CreateObject("Seat");
  object.MoveToScene(sitter->Owner().GetScene());
  object.SetPosition(place);
  object.SetRotation(rotation);
  Seat& seat = object.Add<Seat>();
  seat.sitter_ = sitter;
  seat.figure_ = figure->Owner();
  seat.feet_ = figure->Owner().LocalPosition();
  sitter->Sit(object);
  sitter->Owner().SetLocalPosition(ToMiddle);
  return &seat;
}

Seat* Seat::Taken() {
  Seat* seat = engine::FindFirst<Seat>();
  return seat && seat->sitter_ && seat->sitter_->Owner().Parent() == &seat->Owner() ? seat
                                                                                    : nullptr;
}

void Seat::GetUp() {
  if (Taken() == this) sitter_->EndCustomCutscene();
  if (figure_) {
    figure_->SetLocalPosition(feet_);
    figure_->SetLocalRotation(engine::NoTurn);
  }
  engine::Destroy(&Owner());
}

void Seat::Follow(engine::Object& carrier) {
  carrier_ = carrier;
  follows_ = true;
}
void Seat::StandOn(const Dunmarl::VoxelInfo& cell) {
  cell_ = cell;
  block_ = cell.GetVoxel();
}

bool Seat::IsGone() const {
  return Taken() != this || (follows_ && !carrier_) || (block_ && cell_.GetVoxel() != block_);
}

void Seat::OnFrame() {
  if (IsGone()) return GetUp();
  const bool wantsAway =
      sitter_->playerInputX != 0 || sitter_->playerInputY != 0 || sitter_->jumpPressed;
  if (wantsAway && handsRested_) return GetUp();
  handsRested_ |= !wantsAway;
}

void Seat::OnLateFrame() {
  if (!figure_ || IsGone()) return;
  if (carrier_) Owner().SetPosition(carrier_->Position());
  const engine::quat turn = carrier_ ? carrier_->Rotation() : Owner().Rotation();
  figure_->SetRotation(turn);
  figure_->SetPosition(Owner().Position() + turn * ToFeet);
}
