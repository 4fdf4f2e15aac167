// Block types, and the operations that change blocks in the world.
//
// A block type is written as one record in content/blocks/ (see block_file.h), with its behaviour:
//
//   <Voxel index="5" VName="Stone" VTexture="3 31"/>
//   <Voxel index="9" VName="Oak leaves" VTexture="4 30" VTransparency="semiTransparent"/>
//   <Voxel index="30" VName="Torch" VCustomMesh="true" VMesh="blocks/torch" ...>
//     <TorchVoxelEvents torchLightTemplate="blocks/torch-light"/>
//   </Voxel>
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/core/category.h"
#include "engine/core/object.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/sprite.h"
#include "voxel/core/voxel_info.h"
#include "voxel/types/rotations.h"

namespace Dunmarl {

/// What is seen of the blocks behind.
enum class Transparency : std::uint8_t {
  solid,            // nothing
  semiTransparent,  // something: glass, leaves. Equal ones show no faces between them
  transparent,      // all: air, and blocks that are only a mesh
  overlay,          // the surface of water: seen against air and ice alone
};
DESCRIBE_ENUM(Transparency, solid, semiTransparent, transparent, overlay)

enum class ColliderType : std::uint8_t { cube, mesh, none };
DESCRIBE_ENUM(ColliderType, cube, mesh, none)

/// A type of block.
class Voxel : public engine::Component {
 public:
  using Category = Dunmarl::Category;

  /// The block id, which worlds are stored with: it never changes.
  std::uint16_t index = 0;
  std::string VName;
  Category blockCategory = Category::basic;
  int priority = 0;  // lower ones come first in lists

  // Look
  /// Tiles of the sheet, counted from its lower left corner. With `VCustomSides` one for each
  /// facing, the last one for all that are missing; otherwise one for all.
  std::vector<engine::vec2> VTexture;
  bool VCustomSides = false;
  Transparency VTransparency = Transparency::solid;
  std::shared_ptr<engine::Material> VMaterial;
  /// Drawn as `VMesh` instead of a cube.
  bool VCustomMesh = false;
  std::shared_ptr<engine::Mesh> VMesh;
  MeshRotation VRotation = MeshRotation::none;
  /// The mesh's texture coordinates are parts of one tile, the one in `VTexture`.
  bool moveUvsByVTexture = false;
  bool editorOnly = false;

  // Touch
  ColliderType VColliderType = ColliderType::cube;
  float VColliderHeight = 1;                    // of the box of a block with a mesh
  std::shared_ptr<engine::Mesh> VColliderMesh;  // none: `VMesh`

  // Rules
  bool isItSomeKindOfGrass = false;  // turns into dirt below a solid block
  bool isThatFlower = false;         // gives way to other blocks, and falls with the one below
  bool isPlacingInWater = false;     // only ever replaces water
  bool canRotate = false;            // turns to the player who places it
  bool hasStartBehaviour = false;    // OnBlockRebuilded is called for each cell
  bool isMob = false;                // stands for a creature in the inventory
  bool isStairs = false;             // half high in front, and full behind: creatures walk up

  // Icon
  std::shared_ptr<engine::Sprite> voxelSprite;
  bool renderCustomSprite = false, useCustomSprite = false;
  std::vector<std::string> vTextureNames;  // for each facing

  /// Place of `VMaterial` among the materials of the chunks.
  int VSubmeshIndex = 0;

  DESCRIBE(Voxel, engine::Component, index, VName, blockCategory, priority, VTexture, VCustomSides,
           VTransparency, VMaterial, VCustomMesh, VMesh, VRotation, moveUvsByVTexture, editorOnly,
           VColliderType, VColliderHeight, VColliderMesh, isItSomeKindOfGrass, isThatFlower,
           isPlacingInWater, canRotate, hasStartBehaviour, isMob, isStairs, voxelSprite,
           renderCustomSprite, useCustomSprite, vTextureNames)

  /// A mesh is about to show the block there: a type whose look depends on the place takes it now.
  virtual void PrepareVoxel(engine::vec3 position) { (void)position; }

  /// Finds the places of the materials that the block needs among those of the chunks; `placeOf`
  /// adds new ones.
  using PlaceOf = std::function<int(const std::shared_ptr<engine::Material>&)>;
  virtual void TakeMaterials(const PlaceOf& placeOf) {
    if (VMaterial) VSubmeshIndex = placeOf(VMaterial);
  }

  /// Air, plants, and what players can't see.
  bool GivesWay() const { return index == 0 || isThatFlower || editorOnly; }
  std::uint16_t GetUniqueID() const { return index; }
  /// Names its picture in caches.
  std::string spriteIndentifier() const;
  /// Empty if the side has none.
  std::string GetTextureName(int side) const;
  /// Width in pixels of the material's texture; 1024 if there is none.
  int GetMaterialTextureSize() const;

  // Changing the world. All of these let the blocks' behaviours take part.

  /// Puts a block into a cell, as a player does. False if it can't be there: then nothing happened,
  /// and the player keeps it. Water flows on from the cell.
  static bool PlaceBlock(const VoxelInfo& cell, std::uint16_t voxelId);
  /// Empties a cell, or lets water in from the sides or from above.
  static void DestroyBlock(const VoxelInfo& cell);
  /// Replaces or turns a block.
  static void ChangeBlock(const VoxelInfo& cell, std::uint16_t data, std::uint8_t rotation);
  /// Only water and what gives way is ever replaced.
  static bool CanBePlaced(const Voxel& replaced, const Voxel& placed);
};

/// What code that visits many cells asks of a block's type; see Engine::Traits.
struct BlockTraits {
  Transparency transparency = Transparency::transparent;
  ColliderType collider = ColliderType::none;
  bool customMesh = false;
  bool hasStartBehaviour = false;
  /// How much of the cell is solid, from its floor up: 0..1. All other colliders are part of a
  /// mesh.
  float solidHeight = 0;
  /// How a block of another form than a box holds creatures up.
  enum class Form : std::uint8_t { box, low, stairs, fence } form = Form::box;
  float lowHeight = 0;  // of a low one, from the cell's floor up
  /// PrepareVoxel may change how it looks.
  bool looksByPlace = false;
  /// Air, or a cube that is not transparent and looks the same everywhere. Nearly all cells are.
  bool ordinary = false;
};

/// The block in the player's hand.
class ExampleInventory : public engine::Component {
 public:
  static inline std::uint16_t HeldBlock = 1;
  DESCRIBE(ExampleInventory, engine::Component)
  void OnCreated() override;
};

}  // namespace Dunmarl
