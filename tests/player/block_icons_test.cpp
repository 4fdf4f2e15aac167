/*
 * Checks the icons that are made for block types from the tiles of a tileset. The fixture starts a
 * small world with five block types and paints a tileset whose tiles have plain colours, so a test
 * can tell from one pixel which tile was drawn where. The block types must be in the engine before
 * one gets its own sprite, and the tileset must be set before an icon is requested.
 */
#include "player/inventory/voxel_sprite.h"
#include "tests/voxel/world.h"

namespace {
using namespace Dunmarl;
using engine::Pixel, engine::vec2, engine::vec4;

struct BlockIcons : VoxelTest {
  static constexpr Pixel Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255};

  BlockIcons() {
    types = BlockFile::FromText(R"(<blocks>
        <Voxel index="0"/>
        <Voxel index="1" VTexture="0 1"/>
        <Voxel index="2" VTexture="0 1" useCustomSprite="true"/>
        <Voxel index="3" VTexture="0 1, 2 1" VCustomMesh="true"> <VoxelDoorOpenClose/> </Voxel>
        <Voxel index="4" VTexture="3 5" VCustomMesh="true" isThatFlower="true"/>
      </blocks>)",
                                "types");
    StartWorld([&](Engine& engine) {
      engine.lVoxels.clear();
      for (Voxel* type : types->Blocks()) engine.lVoxels.push_back({*type, nullptr, 0});
    });
    own = std::make_shared<engine::Sprite>(std::make_shared<engine::Texture>(4, 4));
    Engine::GetVoxelType(2).voxelSprite = own;
    ShowTiles(Red);
  }
  /// Sets a tileset with two tiles of 4 x 4 pixels: one in this colour and a green one.
  void ShowTiles(Pixel color) {
    // A tile is 4 pixels wide, so the tile "0 1" starts at pixel (0, 4) and "2 1" at (8, 4). The
    // rest stays transparent.
    auto sheet = std::make_shared<engine::Texture>(128, 128, Pixel{0, 0, 0, 0});
    for (int i = 0; i < 16; ++i) {
      sheet->Set(i % 4, 4 + i / 4, color);
      sheet->Set(8 + i % 4, 4 + i / 4, Green);
    }
    Engine::SetTileset(sheet);
  }
  /// The colour at a point of the icon, whose size is 1.
  static Pixel At(const engine::Sprite& icon, vec2 point) {
    // The point must stay below 1 in both directions, or the pixel would lie outside the icon.
    vec2 pixel = vec2(icon.rectangle) + icon.Size() * point;
    return icon.texture->Get(int(pixel.x), int(pixel.y));
  }

  std::shared_ptr<BlockFile> types;
  std::shared_ptr<engine::Sprite> own;
};

TEST_F(BlockIcons, AreDrawnFromTheTileset) {
  auto cube = VoxelSprite::GetVoxelSprite(1), door = VoxelSprite::GetVoxelSprite(3);
  EXPECT_EQ(VoxelSprite::GetVoxelSprite(2), own);
  // A second request returns the same sprite instead of drawing it again.
  EXPECT_EQ(VoxelSprite::GetVoxelSprite(1), cube);
  // The tile "3 5" times 4 pixels gives (12, 20).
  EXPECT_EQ(VoxelSprite::GetVoxelUVsOffset(Engine::GetVoxelType(4), 0), vec2(12, 20));

  EXPECT_EQ(At(*cube, {0.5f, 0.8f}), Red);
  // The cube doesn't fill its square, so the corner is transparent.
  EXPECT_EQ(At(*cube, {0.01f, 0.01f}).a, 0);
  // A door is two tiles high, with its first tile in the half of larger y.
  EXPECT_EQ(door->Size().y, 2 * door->Size().x);
  EXPECT_EQ(At(*door, {0.5f, 0.75f}), Red);
  EXPECT_EQ(At(*door, {0.5f, 0.25f}), Green);
  EXPECT_EQ(door->texture, cube->texture);
}

TEST_F(BlockIcons, AreRedrawnWhenTheTilesetChanges) {
  auto before = VoxelSprite::GetVoxelSprite(1);
  ShowTiles(Blue);
  EXPECT_EQ(At(*VoxelSprite::GetVoxelSprite(1), {0.5f, 0.8f}), Blue);
  EXPECT_EQ(At(*before, {0.5f, 0.8f}), Red);  // a widget may still show the old icon
}
}  // namespace
