#include "combat/voxel_explosion.h"
#include "engine/bodies/colliders.h"
#include "ports/on_cell.h"
#include "voxel/core/engine.h"

namespace {
/// Explodes when an enemy steps on its block, and removes the block. It needs a trigger collider on
/// the same object.
class LandMineExploder : public engine::Component, public Dunmarl::OnCell {
 public:
  VoxelExplosion explosion;
  DESCRIBE(LandMineExploder, engine::Component, explosion)

  void SetCell(const Dunmarl::VoxelInfo& cell) override { cell_ = cell; }
  void OnTriggerBegin(engine::Collider& other) override {
    if (!cell_ || !Combat::IsEnemy(other.Owner())) return;
    const Dunmarl::VoxelInfo cell = std::exchange(cell_, {});
    cell.SetVoxel(0, true);  // removes the mine without dropping an item
    explosion.ExplodeAtCollider(other, cell.Position());
  }

 private:
  Dunmarl::VoxelInfo cell_;
};
REGISTER_COMPONENT(LandMineExploder)
}  // namespace
