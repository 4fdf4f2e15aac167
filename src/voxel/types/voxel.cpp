/*
 * Changes single cells of the world and answers small questions about block types. A placement is
 * checked against the block it replaces and the space where the player stands, then written to the
 * chunk, and last offered to the new block's behaviour, which can refuse it and have the cell put
 * back. Digging calls the behaviour before the cell is overwritten, while changing calls it
 * afterwards. Successful placements are counted and reported in batches.
 */
#include "voxel/types/voxel.h"

#include "common/scene/singletons.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "framework/stats/stats_manager.h"
#include "ports/blueprints.h"
#include "ports/player_port.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"
#include "voxel/core/water_flow.h"

namespace Dunmarl {

REGISTER_COMPONENT(Voxel)
REGISTER_COMPONENT(ExampleInventory)

void ExampleInventory::OnCreated() { HeldBlock = Engine::usefulIDs.dirtBlockID; }

std::string Voxel::spriteIndentifier() const { return engine::Join(VName, "_", index); }

std::string Voxel::GetTextureName(int side) const {
  // An entry that exists is returned even if it is empty; the fallback below is only for a side
  // beyond the end of the list.
  if (side >= 0 && side < int(vTextureNames.size())) return vTextureNames[side];
  return side == 0 && voxelSprite ? VName : "";
}

int Voxel::GetMaterialTextureSize() const {
  return VMaterial && VMaterial->texture ? VMaterial->texture->Width() : 1024;
}

namespace {
/// Counts the blocks that the player places, and reports the count to the statistics from time to
/// time.
struct BlocksPlacedCounter : Common::Managers::Singleton<BlocksPlacedCounter> {
  static constexpr double SENDING_MIN_INTERVALS = 5;  // seconds of real time between two reports
  int counter = 0;
  double lastSendTime = 0;

  void Count() {
    ++counter;
    double now = engine::Clock::SinceStart();
    // Too early a call keeps its count for a later report. With the last report at 10 s,
    // placements at 12 s and 15 s only raise the counter to 2, and one at 15.1 s reports 3.
    if (now <= lastSendTime + SENDING_MIN_INTERVALS) return;
    if (auto* statistics = engine::FindFirst<Common::Managers::StatsManager>())
      statistics->PellmorBlocksPlaced(counter);
    counter = 0;
    lastSendTime = now;
  }
};

/// Returns the quarter turns for a block that is placed by a player with this view direction.
std::uint8_t RotationFor(engine::vec3 view) {
  // A steep view can lie in both bands, so the order of the tests matters: (0.1, -0.98, -0.2)
  // gives 2, because z is tested first.
  bool alongZ = view.x > -0.5f && view.x<0.5f, alongX = view.z> - 0.5f && view.z < 0.5f;
  if (alongZ && view.z < 0) return 2;
  if (alongX && view.x < 0) return 3;
  if (alongX && view.x > 0) return 1;
  return 0;
}
/// Returns the space that the block's collider would fill in a cell; empty if it has none.
engine::Bounds SpaceOf(const Voxel& type, engine::vec3 cell) {
  if (type.VColliderType == ColliderType::none) return {};
  // Only a cube collider on a custom mesh uses its own height; a mesh collider counts as a full
  // cell. Positions are cell centres, so a height of 0.5 at (2, 3, 4) spans (1.5, 2.5, 3.5) to
  // (2.5, 3, 4.5).
  bool low = type.VColliderType == ColliderType::cube && type.VCustomMesh;
  engine::vec3 size(1, low ? type.VColliderHeight : 1, 1);
  return engine::Bounds::Between(cell - 0.5f, cell - 0.5f + size);
}
}  // namespace

bool Voxel::CanBePlaced(const Voxel& replaced, const Voxel& placed) {
  const bool isWater = replaced.index == Engine::usefulIDs.waterBlockID;
  if (placed.isPlacingInWater) return isWater;
  return isWater || replaced.GivesWay();
}

bool Voxel::PlaceBlock(const VoxelInfo& cell, std::uint16_t voxelId) {
  if (!cell) return false;
  const std::uint16_t replaced = cell.GetVoxel();
  // The old id and rotation must be read before the write, as a refused placement restores both.
  const std::uint8_t rotationBefore = cell.GetVoxelRotation();
  const Voxel& type = Engine::GetVoxelType(voxelId);
  const bool fits = CanBePlaced(cell.GetVoxelType(), type) &&
                    !PlayerPort::get().StandsIn(SpaceOf(type, cell.Position()));
  if (voxelId == Engine::usefulIDs.waterBlockID) {
    engine::Log::Info("Trying to place water...");
    if (!fits) return false;
    cell.chunk->SetVoxelWater(cell.index, voxelId, true);
  } else {
    engine::Log::Info("Trying to place block with ID ", type.index, " ", type.Owner().Name());
    if (!fits) return false;
    const engine::Object* eyes = type.canRotate ? PlayerPort::get().Eyes() : nullptr;
    cell.chunk->SetVoxel(cell.index, voxelId, true, eyes ? RotationFor(eyes->Forward()) : 0);
  }
  auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(voxelId);
  // The behaviour runs after the write, so it finds the new block in the cell. A refused placement
  // isn't counted.
  if (behaviour && !behaviour->OnBlockPlace(cell)) {
    cell.chunk->SetVoxel(cell.index, replaced, true, rotationBefore);
    return false;
  }
  BlocksPlacedCounter::get().Count();
  return true;
}

void Voxel::DestroyBlock(const VoxelInfo& cell) {
  if (!cell) return;
  // An unfinished blueprint refills its cells for free, so blocks dug from it drop nothing.
  if (Blueprints::get().IsBuiltByPlan(Index(glm::round(cell.Position())))) MarkAsFree(cell);
  // The behaviour is looked up by the id still in the cell, so this has to come before the cell is
  // overwritten.
  if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(cell.GetVoxel()))
    behaviour->OnBlockDestroy(cell);
  const std::uint16_t water = Engine::usefulIDs.waterBlockID;
  if (IsInWater(*cell.chunk, cell.index, water))
    cell.chunk->SetVoxelWater(cell.index, water, true);
  else
    cell.SetVoxel(0, true);
}

void Voxel::ChangeBlock(const VoxelInfo& cell, std::uint16_t data, std::uint8_t rotation) {
  if (!cell) return;
  // Read before the write and set again after it, so that a free block stays free when it is
  // changed.
  const bool free = IsFree(cell);
  cell.chunk->SetVoxel(cell.index, data, true, rotation);
  if (free) MarkAsFree(cell);
  if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(data))
    behaviour->OnBlockChange(cell);
}

}  // namespace Dunmarl
