#include "combat/loot.h"

#include "voxel/core/engine.h"
#include "voxel/types/collectible_voxel.h"

using engine::Random::Range;

REGISTER_COMPONENT(Loot)

void Loot::DropLoot() const {
  constexpr float DropRange = 1.5f, Above = 0.45f;
  for (const LootInfo& info : lootInfo)
    for (int i = 0; i < info.quantity; ++i) {
      engine::Object& pickup = engine::Instantiate(Dunmarl::Engine::GetVoxelTemplate(info.id));
      pickup.MoveToScene(Owner().GetScene());
      pickup.SetPosition(Owner().Position() + engine::vec3(Range(-DropRange, DropRange), Above,
                                                           Range(-DropRange, DropRange)));
      if (auto* kind = pickup.Get<Dunmarl::CollectibleVoxel>()) kind->id = info.id;
    }
}
