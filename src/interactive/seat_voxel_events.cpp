/*
 * Seats the player on a used block and keeps the two halves of a bed together. A half finds its
 * partner from its own block and rotation, so the cell must still hold that half when Other is
 * called. Placing and rotating go through LayDown, which looks for room, while destroying and
 * rotating clear the partner through TakeOther.
 */
#include "interactive/seat_voxel_events.h"

#include "interactive/seat.h"
#include "ports/blueprints.h"
#include "ports/player_port.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

using Dunmarl::Engine, Dunmarl::Voxel, Dunmarl::VoxelInfo;

REGISTER_COMPONENT(SeatVoxelEvents)
REGISTER_COMPONENT(BedVoxelEvents)

namespace {
engine::quat RotationOf(const VoxelInfo& cell) {
  return engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
}
bool IsFarHalf(std::uint16_t block) {
  return Engine::GetVoxelType(block).blockCategory == Dunmarl::Category::none;
}
}  // namespace

void SeatVoxelEvents::OnUse(const VoxelInfo& cell) {
  const auto rotation = RotationOf(cell);
  if (Seat* taken = Seat::Take(cell.Position() + rotation * seat, rotation)) taken->StandOn(cell);
}

VoxelInfo BedVoxelEvents::Other(const VoxelInfo& cell) const {
  const engine::vec3 forward = RotationOf(cell) * engine::Forward;
  // Both halves share one rotation, so the step can be reversed: from p the listed half looks at p
  // - forward, and the far half there looks back at p.
  return Engine::PositionToVoxelInfo(cell.Position() +
                                     (IsFarHalf(cell.GetVoxel()) ? forward : -forward));
}

bool BedVoxelEvents::LayDown(const VoxelInfo& cell, int rotation) const {
  const Voxel& other = Engine::GetVoxelType(otherHalf);
  for (int turn = 0; turn < 4; ++turn) {
    const auto turned = static_cast<std::uint8_t>((rotation + turn) % 4);
    // The turn is written first, because Other reads it from the cell. From rotation 3 the tries
    // are 3, 0, 1 and 2.
    cell.chunk->SetVoxel(cell.index, cell.GetVoxel(), true, turned);
    const VoxelInfo target = Other(cell);
    if (!target || !Voxel::CanBePlaced(target.GetVoxelType(), other) ||
        Dunmarl::PlayerPort::get().StandsIn({target.Position(), engine::vec3(1)}))
      continue;
    target.chunk->SetVoxel(target.index, otherHalf, true, turned);
    return true;
  }
  return false;
}

void BedVoxelEvents::TakeOther(const VoxelInfo& cell) const {
  const VoxelInfo other = Other(cell);
  // A half with another rotation belongs to a different bed and must stay.
  if (other.GetVoxel() != otherHalf || other.GetVoxelRotation() != cell.GetVoxelRotation()) return;
  other.SetVoxel(0, true);
  Voxel::DestroyBlock(other);  // lets water flow in from the cells around it
}

bool BedVoxelEvents::CostNothing(const VoxelInfo& cell) const {
  auto isPlanned = [](const VoxelInfo& half) {
    return Dunmarl::Blueprints::get().IsBuiltByPlan(Dunmarl::Index(glm::round(half.Position())));
  };
  const VoxelInfo other = Other(cell);
  return IsFree(cell) || isPlanned(cell) || (other.GetVoxel() == otherHalf && isPlanned(other));
}

bool BedVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  return LayDown(cell, cell.GetVoxelRotation()) && SeatVoxelEvents::OnBlockPlace(cell);
}

void BedVoxelEvents::OnBlockDestroy(const VoxelInfo& cell) {
  // The cost is checked before TakeOther clears the other half, which may be the planned one.
  if (CostNothing(cell)) MarkAsFree(cell);
  TakeOther(cell);
  SeatVoxelEvents::OnBlockDestroy(cell);
}

void BedVoxelEvents::OnBlockRotate(const VoxelInfo& cell) {
  const bool free = CostNothing(cell);  // turning may move a free bed out of its blueprint
  TakeOther(cell);
  // Starting one turn further makes the old turn the last try: from 1 the tries are 2, 3, 0 and 1.
  const bool laid = LayDown(cell, cell.GetVoxelRotation() + 1);
  if (free) MarkAsFree(cell);
  // If the other half found no room, its cell isn't part of the bed and stays unmarked.
  if (free && laid) MarkAsFree(Other(cell));
}

std::uint16_t BedVoxelEvents::PlacedAs(std::uint16_t block) const {
  return IsFarHalf(block) ? otherHalf : block;
}
