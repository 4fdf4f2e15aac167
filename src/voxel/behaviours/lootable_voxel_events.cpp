#include "ports/survival.h"
#include "voxel/behaviours/voxel_grass.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"
#include "voxel/types/collectible_voxel.h"

namespace Dunmarl {

namespace {
/// The items appear up to this far from the block along x and z, in units.
constexpr float DROP_RANGE = 1.5f;

/// Adds random item drops to the block behaviour `Other`. Nothing drops in game modes in which the
/// player can't collect items.
template <class Other>
class Lootable : public Other {
 public:
  std::uint16_t lootId = 0;  // the id of the dropped item, a CollectibleVoxel
  float probabilityPercent = 100;
  int quantityMin = 0, quantityMax = 10;
  DESCRIBE(Lootable, Other, lootId, probabilityPercent, quantityMin, quantityMax)

  void OnBlockDestroy(const VoxelInfo& cell) override {
    DropLoot(cell);
    Other::OnBlockDestroy(cell);
  }

 protected:
  /// Returns how far above the cell's centre the items appear, in units.
  virtual float Height() const { return 0.45f; }

 private:
  void DropLoot(const VoxelInfo& cell) const {
    using engine::Random::Range;
    if (IsFree(cell) || !Survival::get().hasUseForItems()) return;
    if (Range(0.0f, 1.0f) >= probabilityPercent / 100) return;
    for (int left = Range(quantityMin, quantityMax + 1); left > 0; --left) {
      engine::vec3 offset{Range(-DROP_RANGE, DROP_RANGE), Height(), Range(-DROP_RANGE, DROP_RANGE)};
      engine::Object& item =
          engine::Instantiate(Engine::GetVoxelTemplate(lootId), cell.Position() + offset,
                              engine::NoTurn, cell.chunk->Owner().Parent());
      if (auto* collectible = item.Get<CollectibleVoxel>()) collectible->id = lootId;
    }
  }
};
}  // namespace

class LootableVoxelEvents : public Lootable<DefaultVoxelEvents> {
 public:
  DESCRIBE(LootableVoxelEvents, Lootable<DefaultVoxelEvents>)
};
REGISTER_COMPONENT(LootableVoxelEvents)

class LootableGrassVoxelEvents : public Lootable<VoxelGrass> {
 public:
  DESCRIBE(LootableGrassVoxelEvents, Lootable<VoxelGrass>)

 protected:
  float Height() const override { return 1; }
};
REGISTER_COMPONENT(LootableGrassVoxelEvents)

}  // namespace Dunmarl
