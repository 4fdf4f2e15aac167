// The test-script commands for explosions, weapons and hit points.
#include "combat/voxel_explosion.h"
#include "combat/weapons/armed_player.h"
#include "engine/walkthrough/command.h"

namespace {
using engine::Words;

const engine::Command commands[] = {
    {"blast", "X Y Z [RADIUS]: causes an explosion there, which hurts everything near",
     [](const Words& words) -> std::string {
       VoxelExplosion explosion;
       // The radius is the fourth word, at index 3, after the three coordinates. Without it, the
       // explosion keeps its default radius.
       explosion.radius = words.NumberOr(3, explosion.radius);
       // This filter accepts every object, so the player can be hurt as well.
       explosion.ExplodeArea(words.Point(0), [](const engine::Object&) { return true; });
       return "";
     }},
    {"arm",
     "tells the id of the weapon in the hand, or none; or: ID, takes that weapon, 0 for none",
     [](const Words& words) -> std::string {
       auto* player = ArmedPlayer::get();
       if (!player) throw std::runtime_error("this game has no fights");
       if (!words.Count()) return player->weapon() ? std::to_string(player->weapon()->id) : "none";
       // The hand is emptied first, so that the ID 0, which skips the next line, leaves the player
       // without a weapon.
       player->Disarm();
       if (const int id = int(words.Number(0))) player->EquipWeaponWithId(id);
       return "";
     }},
    {"health", "NAME: the hit points of that object",
     [](const Words& words) -> std::string {
       const engine::Object* object = engine::FindObject(words[0]);
       // The Health may be on a child of the named object. An unknown name and an object without
       // Health both give "none".
       const auto* health = object ? object->GetInChildren<Health>() : nullptr;
       return health ? engine::PrintNumber(health->hp()) : "none";
     }},
};
}  // namespace
