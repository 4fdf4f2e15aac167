#include "player/inventory/voxel_sprite.h"

#include <map>

#include "engine/core/loop.h"
#include "ports/crafting.h"
#include "voxel/behaviours/voxel_door_open_close.h"
#include "voxel/core/engine.h"

using Dunmarl::Engine, Dunmarl::Facing, Dunmarl::Voxel;
using engine::Pixel, engine::Sprite, engine::Texture, engine::vec2, engine::vec3, engine::vec4;

namespace {
constexpr int Side = 96;          // the size of an icon in pixels
constexpr int Columns = 12;       // the number of icons in each row and column of a texture
constexpr int Slot = Side + 1;    // an icon and a gap, so that icons don't bleed into each other
constexpr int Supersampling = 2;  // samples of an icon's pixel in each direction

std::map<std::uint16_t, std::shared_ptr<Sprite>> spriteCollection;
std::shared_ptr<Texture> page;       // the texture with the newest icons
std::shared_ptr<Texture> drawnFrom;  // the world's tileset, from which the icons were drawn

const engine::LoopStep reset{engine::Phase::Reset, [] {
                               VoxelSprite::ClearAllSprites();
                               drawnFrom = nullptr;
                             }};

int TileSize(const Texture& tileset) { return tileset.Height() / 32; }

/// A tile of the tileset and where it is drawn in an icon.
struct Surface {
  /// `corner` is where the tile's lower left corner is drawn, and `right` and `up` are its edges.
  /// The icon's size is 1.
  Surface(vec2 tile, vec2 corner, vec2 right, vec2 up, vec3 light = vec3(1))
      : tile(tile), corner(corner), toTile(glm::inverse(glm::mat2(right, up))), light(light) {}

  vec2 tile;  // the tile's lower left corner in the tileset, in pixels
  vec2 corner;
  glm::mat2 toTile;  // converts icon coordinates to tile coordinates, both 0..1
  vec3 light;
};

/// A visible side of the cube in an icon. The cube is seen from the front, the left and above, like
/// the models in the icons of tools/build-icons.cpp.
struct CubeSide {
  Facing facing;
  vec3 corner, right, up, light;
};
const CubeSide CubeSides[] = {
    {Facing::up, {-0.5f, 0.5f, -0.5f}, {1, 0, 0}, {0, 0, 1}, {1.08f, 1.11f, 1.16f}},
    {Facing::back, {-0.5f, -0.5f, -0.5f}, {1, 0, 0}, {0, 1, 0}, {0.94f, 0.96f, 1}},
    {Facing::left, {-0.5f, -0.5f, 0.5f}, {0, 0, -1}, {0, 1, 0}, {0.6f, 0.63f, 0.7f}}};

std::vector<Surface> CubeOf(const Voxel& voxel, int tileSize) {
  const engine::quat toView = glm::conjugate(engine::FromEuler({28, 35, 0}));
  constexpr float scale = 0.625f;  // makes the cube a little smaller than the icon
  std::vector<Surface> sides;
  for (const CubeSide& side : CubeSides)
    sides.push_back(
        {glm::floor(Engine::GetTextureOffset(voxel, int(side.facing))) * float(tileSize),
         vec2(toView * side.corner) * scale + 0.5f, vec2(toView * side.right) * scale,
         vec2(toView * side.up) * scale, side.light});
  return sides;
}

Pixel Average(const std::vector<Surface>& surfaces, const Texture& tileset, int x, int y) {
  const int size = TileSize(tileset);
  vec4 sum(0);
  for (int i = 0; i < Supersampling * Supersampling; ++i) {
    const vec2 point =
        (vec2(x * Supersampling + i % Supersampling, y * Supersampling + i / Supersampling) +
         0.5f) *
        (1.0f / (Side * Supersampling));
    for (const Surface& s : surfaces) {
      const vec2 uv = s.toTile * (point - s.corner);
      if (uv.x < 0 || uv.x >= 1 || uv.y < 0 || uv.y >= 1) continue;
      const Pixel p =
          tileset.Get(int(s.tile.x) + int(uv.x * size), int(s.tile.y) + int(uv.y * size));
      sum += vec4(vec3(p.r, p.g, p.b) * s.light, 1) * float(p.a);
      break;
    }
  }
  const vec3 color = glm::min(vec3(sum) / std::max(sum.a, 1.0f), vec3(255));
  return {std::uint8_t(color.r), std::uint8_t(color.g), std::uint8_t(color.b),
          std::uint8_t(sum.a / (Supersampling * Supersampling))};
}

/// Draws an icon into the next free slot. `width` is the icon's width in pixels.
std::shared_ptr<Sprite> Draw(const std::vector<Surface>& surfaces, const Texture& tileset,
                             int width = Side) {
  const int slot = int(spriteCollection.size()) % (Columns * Columns);
  if (slot == 0) {
    page = std::make_shared<Texture>(Columns * Slot, Columns * Slot, Pixel{0, 0, 0, 0});
    page->filter = Texture::Filter::Smooth;
    page->edge = Texture::Edge::Clamp;
    page->mipmaps = false;  // updating them would take longer than drawing an icon
  }
  const int left = slot % Columns * Slot, bottom = slot / Columns * Slot;
  for (int y = 0; y < Side; ++y)
    for (int x = 0; x < width; ++x)
      page->Set(left + x, bottom + y, Average(surfaces, tileset, x, y));
  auto sprite = std::make_shared<Sprite>(page, vec4(left, bottom, width, Side));
  sprite->smooth = true;
  return sprite;
}
}  // namespace

std::shared_ptr<Sprite> VoxelSprite::GetVoxelSprite(std::uint16_t blockId) {
  return Engine::Blocks.empty() ? nullptr : GetVoxelSprite(Engine::GetVoxelType(blockId));
}

std::shared_ptr<Sprite> VoxelSprite::GetVoxelSprite(const Voxel& voxel) {
  if (voxel.isMob) {  // the recipe for a creature may have its own icon
    CraftingCatalogue& recipes = CraftingCatalogue::get();
    const Craftable* recipe = recipes.GetCraftable(recipes.GetCraftableIdFromBlock(voxel.index));
    if (recipe && recipe->sprite) return recipe->sprite;
  }
  if (voxel.useCustomSprite || voxel.VTexture.empty()) return voxel.voxelSprite;
  const auto tileset = Engine::GetTilesetTexture(0);
  if (tileset && std::exchange(drawnFrom, tileset) != tileset) ClearAllSprites();
  if (auto drawn = spriteCollection.find(voxel.index); drawn != spriteCollection.end())
    return drawn->second;
  if (!tileset) return nullptr;
  std::shared_ptr<Sprite> icon;
  if (voxel.Owner().Get<Dunmarl::VoxelDoorOpenClose>())
    icon = Draw({{GetVoxelUVsOffset(voxel, 0), {0, 0.5f}, {0.5f, 0}, {0, 0.5f}},
                 {GetVoxelUVsOffset(voxel, 1), {0, 0}, {0.5f, 0}, {0, 0.5f}}},
                *tileset, Side / 2);
  else if (voxel.VCustomMesh)
    icon = Draw({{GetVoxelUVsOffset(voxel, 0), {0, 0}, {1, 0}, {0, 1}}}, *tileset);
  else
    icon = Draw(CubeOf(voxel, TileSize(*tileset)), *tileset);
  return spriteCollection[voxel.index] = icon;
}

vec2 VoxelSprite::GetVoxelUVsOffset(const Voxel& voxel, std::size_t arrayIndex) {
  const auto tileset = Engine::GetTilesetTexture(0);
  if (!tileset || arrayIndex >= voxel.VTexture.size()) return {0, 0};
  return glm::floor(voxel.VTexture[arrayIndex]) * float(TileSize(*tileset));
}

void VoxelSprite::ClearAllSprites() {
  spriteCollection.clear();
  page = nullptr;
}
