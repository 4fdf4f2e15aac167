// Layers sort objects for rays, cameras and collisions. This is the only list of them.
#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

/// A set of layers, with one bit for each.
using LayerMask = std::uint32_t;

namespace Layer {
enum : int {
  Default = 0,
  IgnoreRaycast = 2,  // ray casts skip it by default; the player's capsule is on it
  UI = 5,
  PersistentObject = 8,
  Vehicle = 9,
  Collectible = 10,
  PlayerCar = 11,
  IgnorePlayer = 12,
  ParticleFishes = 13,
  ClothesPreview = 14,
  DanceArea = 15,
  Mobs = 16,
  NoClipMode = 17,  // the player while its collisions are switched off
  Doors = 18,
  Sky = 19,  // objects on this layer are drawn behind all others, however near they are
  ChangingRooms = 22,
  ChunkExtensions = 26,
  Terrain = 30,
  Nothing = 31,  // a layer that no scene object is on, for masks that must match none
};

constexpr LayerMask Mask(int layer) { return 1u << layer; }
/// The mask of layers by their names; an unknown name adds nothing.
template <class... Names>
LayerMask MaskOf(const Names&... names);

inline constexpr LayerMask Everything = ~0u;
/// The usual mask of ray casts: all layers but IgnoreRaycast.
inline constexpr LayerMask RaycastDefault = ~Mask(IgnoreRaycast);

/// Returns the number of the layer with this name, or -1.
int Find(std::string_view name);
/// Returns the layer's name, or an empty text if it has none.
std::string_view NameOf(int layer);

template <class... Names>
LayerMask MaskOf(const Names&... names) {
  auto maskOf = [](std::string_view name) {
    int layer = Find(name);
    return layer < 0 ? 0u : Mask(layer);
  };
  return (0u | ... | maskOf(names));
}
}  // namespace Layer

}  // namespace engine
