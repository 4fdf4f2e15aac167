#include "combat/loot.h"

#include "combat/health.h"
#include "interactive/pickups.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/types/collectible_voxel.h"

using engine::Random::Range;

REGISTER_COMPONENT(Loot)

/// Who has no hit points has no use for a heart, and gets coins.
void Loot::DropLoot() const {
  constexpr float DropRange = 1.5f, Above = 0.45f;
  constexpr int Worth = 2;
  const Player* player = Player::get();
  const bool isMortal = player && player->Owner().GetInParents<Health>();
  for (const LootInfo& info : lootInfo)
    for (int i = 0; i < info.quantity; ++i) {
      if (!isMortal) {
        Pickups::Drop(CoinPickup(Worth), Owner().Position() + engine::Up);
        continue;
      }
      engine::Object& pickup = engine::Instantiate(Dunmarl::Engine::GetVoxelTemplate(info.id));
      pickup.MoveToScene(Owner().GetScene());
      pickup.SetPosition(Owner().Position() + engine::vec3(Range(-DropRange, DropRange), Above,
                                                           Range(-DropRange, DropRange)));
      if (auto* kind = pickup.Get<Dunmarl::CollectibleVoxel>()) kind->id = info.id;
    }
}
