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
engine::quat TurnOf(const VoxelInfo& cell) {
  return engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
}
bool IsFarHalf(std::uint16_t block) {
  return Engine::GetVoxelType(block).blockCategory == Dunmarl::Category::none;
}
}  // namespace

void SeatVoxelEvents::OnUse(const VoxelInfo& cell) {
  const auto turn = TurnOf(cell);
  if (Seat* taken = Seat::Take(cell.Position() + turn * seat, turn)) taken->StandOn(cell);
}

VoxelInfo BedVoxelEvents::Other(const VoxelInfo& cell) const {
  const engine::vec3 way = TurnOf(cell) * engine::Forward;
  return Engine::PositionToVoxelInfo(cell.Position() + (IsFarHalf(cell.GetVoxel()) ? way : -way));
}

bool BedVoxelEvents::LayDown(const VoxelInfo& cell, int rotation) const {
  const Voxel& other = Engine::GetVoxelType(otherHalf);
  for (int turn = 0; turn < 4; ++turn) {
    const auto turned = static_cast<std::uint8_t>((rotation + turn) % 4);
    cell.chunk->SetVoxel(cell.index, cell.GetVoxel(), true, turned);
    const VoxelInfo place = Other(cell);
    if (!place || !Voxel::CanBePlaced(place.GetVoxelType(), other) ||
        Dunmarl::PlayerPort::get().StandsIn({place.Position(), engine::vec3(1)}))
      continue;
    place.chunk->SetVoxel(place.index, otherHalf, true, turned);
    return true;
  }
  return false;
}

void BedVoxelEvents::TakeOther(const VoxelInfo& cell) const {
  const VoxelInfo other = Other(cell);
  if (other.GetVoxel() != otherHalf || other.GetVoxelRotation() != cell.GetVoxelRotation()) return;
  other.SetVoxel(0, true);
  Voxel::DestroyBlock(other);  // lets water in
}

bool BedVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  return LayDown(cell, cell.GetVoxelRotation()) && SeatVoxelEvents::OnBlockPlace(cell);
}

void BedVoxelEvents::OnBlockDestroy(const VoxelInfo& cell) {
  // A bed of an unfinished plan drops nothing, even if this half was turned out of the plan.
  if (const VoxelInfo other = Other(cell);
      other.GetVoxel() == otherHalf &&
      Dunmarl::Blueprints::get().IsBuiltByPlan(Dunmarl::Index(glm::round(other.Position()))))
    Dunmarl::MarkAsFree(cell);
  TakeOther(cell);
  SeatVoxelEvents::OnBlockDestroy(cell);
}

void BedVoxelEvents::OnBlockRotate(const VoxelInfo& cell) {
  TakeOther(cell);
  LayDown(cell, cell.GetVoxelRotation() + 1);
}

std::uint16_t BedVoxelEvents::PlacedAs(std::uint16_t block) const {
  return IsFarHalf(block) ? otherHalf : block;
}
