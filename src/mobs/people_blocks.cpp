/*
 * Ties the lifetime of a block to a resident: placing or rebuilding the block invites a person to
 * its cell, and destroying it withdraws the invitation. Both paths turn the chunk's local index
 * into a world cell, so People gets the same cell each time.
 */
#include "mobs/people.h"
#include "voxel/behaviours/voxel_events.h"

namespace {
using Dunmarl::Chunk;
using Dunmarl::VoxelInfo;

/// The welcome mat. A person lives there for as long as the block exists.
class PlaytimeHumanMobSpawnerVoxelEvents : public Dunmarl::DefaultVoxelEvents {
 public:
  DESCRIBE(PlaytimeHumanMobSpawnerVoxelEvents, Dunmarl::DefaultVoxelEvents)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    Invite(*cell.chunk, cell.index);
    return DefaultVoxelEvents::OnBlockPlace(cell);
  }
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override { Invite(chunk, {x, y, z}); }
  void OnBlockDestroy(const VoxelInfo& cell) override {
    const auto [x, y, z] = cell.index;
    // Without a loaded world there is no People component; the base class still handles the block.
    if (People* people = People::get()) people->Uninvite(cell.chunk->InWorld(x, y, z));
    DefaultVoxelEvents::OnBlockDestroy(cell);
  }

 private:
  static void Invite(const Chunk& chunk, Dunmarl::Index cell) {
    if (People* people = People::get()) people->Invite(chunk.InWorld(cell.x, cell.y, cell.z));
  }
};
REGISTER_COMPONENT(PlaytimeHumanMobSpawnerVoxelEvents)
}  // namespace
