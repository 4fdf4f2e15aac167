/*
 * Keeps the player seated through a Carried hold that a separate object owns. Take creates that
 * object, and Follow or StandOn may then tie it to a carrier or a block. Each frame ends the seat
 * through GetUp if the hold or block is gone, or if the player presses a movement key.
 */
#include "interactive/seat.h"

#include "engine/input/input.h"
#include "player/movement/player_movement.h"
#include "player/player.h"

using engine::vec3;

REGISTER_COMPONENT(Seat)

namespace {
constexpr Carried::Manner Sitting{.place = Carried::Seated, .sits = true};
}  // namespace

Seat* Seat::Take(vec3 position, engine::quat rotation) {
  const Player* player = Player::get();
  if (!player || player->Movement().inCutscene()) return nullptr;
  engine::Input::ViewChanged();  // or a double press would get up again
  if (Seat* previous = Taken()) previous->GetUp();
  engine::Object& object = engine::CreateObject("Seat");
  object.MoveToScene(player->Owner().GetScene());
  object.SetPosition(position);
  object.SetRotation(rotation);
  Seat& seat = object.Add<Seat>();
  seat.sitter_ = Carried::Take(object, Sitting);
  return &seat;
}

Seat* Seat::Taken() {
  Seat* seat = engine::FindFirst<Seat>();
  // A seat whose hold has ended can exist until its next frame, so it doesn't count as taken.
  return seat && seat->sitter_ ? seat : nullptr;
}

void Seat::GetUp() {
  sitter_ = {};
  engine::Destroy(&Owner());
}

void Seat::Follow(engine::Object& carrier) { sitter_ = Carried::Take(carrier, Sitting); }
void Seat::StandOn(const Dunmarl::VoxelInfo& cell) {
  cell_ = cell;
  block_ = cell.GetVoxel();
}

// A block_ of 0 means that the seat isn't tied to a block.
bool Seat::IsGone() const { return !sitter_ || (block_ && cell_.GetVoxel() != block_); }

void Seat::OnFrame() {
  if (IsGone()) return GetUp();
  const auto& input = Player::get()->Movement();
  const bool isPressed = input.playerInputX != 0 || input.playerInputY != 0 || input.jumpPressed;
  // A player who arrives with a key held stays seated until he lets go and presses again.
  if (isPressed && keysReleased_) return GetUp();
  keysReleased_ |= !isPressed;
}
