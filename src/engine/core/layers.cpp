/*
 * Translates between the names and numbers of layers through one small table, which both lookups
 * search from the top. The comparison is exact, so "ui" isn't found.
 */
#include "engine/core/layers.h"

#include <utility>

namespace engine::Layer {

namespace {
// A new layer in the header needs a row here, too. Nothing has none, so Find("Nothing") returns -1
// and NameOf(31) an empty text.
constexpr std::pair<std::string_view, int> names[] = {
    {"Default", Default},
    {"Ignore Raycast", IgnoreRaycast},
    {"UI", UI},
    {"PersistentObject", PersistentObject},
    {"Vehicle", Vehicle},
    {"Collectible", Collectible},
    {"PlayerCar", PlayerCar},
    {"IgnorePlayer", IgnorePlayer},
    {"ParticleFishes", ParticleFishes},
    {"ClothesPreview", ClothesPreview},
    {"DanceArea", DanceArea},
    {"Mobs", Mobs},
    {"NoClipMode", NoClipMode},
    {"Doors", Doors},
    {"Sky", Sky},
    {"ChangingRooms", ChangingRooms},
    {"ChunkExtensions", ChunkExtensions},
    {"Terrain", Terrain},
};
}  // namespace

int Find(std::string_view name) {
  for (const auto& [known, layer] : names)
    if (known == name) return layer;
  return -1;
}

std::string_view NameOf(int layer) {
  for (const auto& [name, number] : names)
    if (number == layer) return name;
  return {};
}

}  // namespace engine::Layer
