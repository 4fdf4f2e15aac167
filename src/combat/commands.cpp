// What a walkthrough can do to those who have hit points.
#include "combat/voxel_explosion.h"
#include "combat/weapons/armed_player.h"
#include "engine/walkthrough/command.h"

namespace {
using engine::Words;

const engine::Command commands[] = {
    {"blast", "X Y Z [RADIUS]: something blows up there, and hurts all who are near",
     [](const Words& words) -> std::string {
       VoxelExplosion explosion;
       explosion.radius = words.NumberOr(3, explosion.radius);
       explosion.ExplodeArea(words.Point(0), [](const engine::Object&) { return true; });
       return "";
     }},
    {"arm", "the id of the weapon that the player holds, or none; or: ID, 0 for no weapon",
     [](const Words& words) -> std::string {
       auto* player = ArmedPlayer::get();
       if (!player) throw std::runtime_error("this game has no fights");
       if (!words.Count()) return player->weapon() ? std::to_string(player->weapon()->id) : "none";
       player->Disarm();
       if (const int id = int(words.Number(0))) player->EquipWeaponWithId(id);
       return "";
     }},
    {"health", "NAME: the hit points of that object",
     [](const Words& words) -> std::string {
       const engine::Object* object = engine::FindObject(words[0]);
       const auto* health = object ? object->GetInChildren<Health>() : nullptr;
       return health ? engine::PrintNumber(health->hp()) : "none";
     }},
};
}  // namespace
