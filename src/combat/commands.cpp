// What a walkthrough can do to those who have hit points.
#include "combat/voxel_explosion.h"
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
    {"health", "NAME: the hit points of that object",
     [](const Words& words) -> std::string {
       const engine::Object* object = engine::FindObject(words[0]);
       const auto* health = object ? object->GetInChildren<Health>() : nullptr;
       return health ? engine::PrintNumber(health->hp()) : "none";
     }},
};
}  // namespace
