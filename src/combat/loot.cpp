/*
 * Scatters a mob's pickups around it, one object for each unit of quantity, or drops coins if the
 * player has no Health.
 */
#include "combat/loot.h"

#include "combat/strike.h"
#include "interactive/pickups.h"
#include "player/player.h"
#include "voxel/core/engine.h"
#include "voxel/types/collectible_voxel.h"

using engine::Random::Range;

REGISTER_COMPONENT(Loot)

void Loot::DropLoot() const {
  // Items drop up to DropRange units to each side of this object, and Above units higher.
  constexpr float DropRange = 1.5f, Above = 0.45f;
  constexpr int CoinValue = 2;
  const Player* player = Player::get();
  const bool isMortal = player && player->Owner().GetInParents<Health>();
  for (const LootInfo& info : lootInfo)
    for (int i = 0; i < info.quantity; ++i) {
      if (!isMortal) {
        // The block id is ignored here: an entry with quantity 3 becomes three coin pickups of
        // CoinValue each.
        Pickups::Drop(CoinPickup(CoinValue), Owner().Position() + engine::Up);
        continue;
      }
      SpawnLoot(info.id, Owner().Position() + engine::vec3(Range(-DropRange, DropRange), Above,
                                                           Range(-DropRange, DropRange)));
    }
}

engine::Object& Loot::SpawnLoot(std::uint16_t id, engine::vec3 position) {
  engine::Object& pickup = Combat::Spawn(Dunmarl::Engine::GetVoxelTemplate(id), position);
  // The template is looked up by id, but the pickup needs the id too. An object without a
  // CollectibleVoxel is still spawned and returned.
  if (auto* kind = pickup.Get<Dunmarl::CollectibleVoxel>()) kind->id = id;
  return pickup;
}
