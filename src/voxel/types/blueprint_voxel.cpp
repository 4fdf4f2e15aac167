// The block type of a blueprint's missing blocks. Each cell looks like the block that belongs
// there, but is semi-transparent.
#include "ports/blueprints.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

class BlueprintVoxel : public Voxel {
 public:
  DESCRIBE(BlueprintVoxel, Voxel)

  void PrepareVoxel(engine::vec3 position) override {
    const Index cell{engine::RoundToInt(position.x), engine::RoundToInt(position.y),
                     engine::RoundToInt(position.z)};
    const std::uint16_t needed = Blueprints::get().GetRealVoxel(cell);
    // The type looks like the needed block already if the previous cell needed the same one.
    if (shown_ == needed) return;
    shown_ = needed;
    const Voxel& real = Engine::GetVoxelType(needed);
    VTexture = real.VTexture;
    VCustomSides = real.VCustomSides;
    VCustomMesh = real.VCustomMesh;
    VMesh = real.VMesh;
    VRotation = real.VRotation;
    moveUvsByVTexture = real.moveUvsByVTexture;
    vTextureNames = real.vTextureNames;
    VTransparency = real.VTransparency == Transparency::solid ? Transparency::semiTransparent
                                                              : real.VTransparency;
  }

 private:
  std::uint16_t shown_ = NotLoaded;
};
REGISTER_COMPONENT(BlueprintVoxel)

/// Empties the cells of a blueprint that was removed, when their chunk is rebuilt.
class BlueprintVoxelEvents : public VoxelEvents {
 public:
  DESCRIBE(BlueprintVoxelEvents, VoxelEvents)
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override {
    if (!Blueprints::get().GetRealVoxel(chunk.InWorld(x, y, z))) chunk.SetVoxelSimple(x, y, z, 0);
  }
};
REGISTER_COMPONENT(BlueprintVoxelEvents)

}  // namespace Dunmarl
