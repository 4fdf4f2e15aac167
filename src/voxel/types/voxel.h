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

/// How much a block lets the player see of the blocks behind it.
enum class Transparency : std::uint8_t {
  solid,            // opaque
  semiTransparent,  // glass and leaves; equal neighbours have no faces between them
  transparent,      // air, and blocks that are only a custom mesh
  overlay,          // water: its faces are drawn only against transparent cells and ice
};
DESCRIBE_ENUM(Transparency, solid, semiTransparent, transparent, overlay)

enum class ColliderType : std::uint8_t { cube, mesh, none };
DESCRIBE_ENUM(ColliderType, cube, mesh, none)

/// A type of block.
class Voxel : public engine::Component {
 public:
  using Category = Dunmarl::Category;

  /// The block id. Worlds are stored with it, so it must never change.
  std::uint16_t index = 0;
  std::string VName;
  Category blockCategory = Category::basic;
  int priority = 0;  // the block's sort key in lists; lower comes first

  // Look
  /// The block's tiles as column and row, from the tileset's lower left corner. With `VCustomSides`
  /// there is one for each Facing, and the last also serves the remaining ones; otherwise the first
  /// serves all faces.
  std::vector<engine::vec2> VTexture;
  bool VCustomSides = false;
  Transparency VTransparency = Transparency::solid;
  std::shared_ptr<engine::Material> VMaterial;
  /// Whether the block is drawn as `VMesh` instead of a cube.
  bool VCustomMesh = false;
  std::shared_ptr<engine::Mesh> VMesh;
  MeshRotation VRotation = MeshRotation::none;
  /// Whether the mesh's texture coordinates are relative to the tile in `VTexture`.
  bool moveUvsByVTexture = false;
  bool editorOnly = false;

  // Collision
  ColliderType VColliderType = ColliderType::cube;
  float VColliderHeight = 1;  // the box collider's height in cells; used with VCustomMesh
  /// The mesh for ColliderType::mesh; null means `VMesh`.
  std::shared_ptr<engine::Mesh> VColliderMesh;

  // Rules
  bool isItSomeKindOfGrass = false;  // turns into dirt when an opaque block is placed on it
  bool isThatFlower = false;         // can be built over, and breaks with the block below
  bool isPlacingInWater = false;     // can only be placed in water
  bool canRotate = false;            // can be rotated, and faces the player when it is placed
  /// If true, OnBlockRebuilded is called for each cell of this type before its chunk is meshed.
  bool hasStartBehaviour = false;
  bool isMob = false;     // if true, the block is the inventory item of a creature
  bool isStairs = false;  // low in front and full behind, so creatures can walk up

  // Icon
  std::shared_ptr<engine::Sprite> voxelSprite;
  bool renderCustomSprite = false, useCustomSprite = false;
  std::vector<std::string> vTextureNames;  // a texture name for each Facing; not used for drawing

  /// The index of `VMaterial` among the chunks' materials.
  int VSubmeshIndex = 0;

  DESCRIBE(Voxel, engine::Component, index, VName, blockCategory, priority, VTexture, VCustomSides,
           VTransparency, VMaterial, VCustomMesh, VMesh, VRotation, moveUvsByVTexture, editorOnly,
           VColliderType, VColliderHeight, VColliderMesh, isItSomeKindOfGrass, isThatFlower,
           isPlacingInWater, canRotate, hasStartBehaviour, isMob, isStairs, voxelSprite,
           renderCustomSprite, useCustomSprite, vTextureNames)

  /// Called before the block is meshed at a position. A type whose look depends on the position
  /// sets it here.
  virtual void PrepareVoxel(engine::vec3 position) { (void)position; }

  /// Returns a material's index among the chunks' materials, adding it if it is new.
  using MaterialIndex = std::function<int(const std::shared_ptr<engine::Material>&)>;
  /// Registers the block's materials through `indexOf`, and stores their indices.
  virtual void RegisterMaterials(const MaterialIndex& indexOf) {
    if (VMaterial) VSubmeshIndex = indexOf(VMaterial);
  }

  /// Whether another block can simply replace this one: air, plants and invisible editor blocks.
  bool GivesWay() const { return index == 0 || isThatFlower || editorOnly; }
  std::uint16_t GetUniqueID() const { return index; }
  /// Returns the key of the block's icon in caches.
  std::string spriteIndentifier() const;
  /// Returns the entry of `vTextureNames` for a Facing. Without one it returns an empty text, or
  /// `VName` for side 0 of a block that has an icon.
  std::string GetTextureName(int side) const;
  /// Width in pixels of the material's texture; 1024 if there is none.
  int GetMaterialTextureSize() const;

  // Changing the world. These call the behaviours of the blocks involved.

  /// Places a block as the player does. Returns false, and changes nothing, if the block can't be
  /// there. Placed water starts to flow.
  static bool PlaceBlock(const VoxelInfo& cell, std::uint16_t voxelId);
  /// Digs a cell. It becomes water if water is beside or above it, and otherwise empty.
  static void DestroyBlock(const VoxelInfo& cell);
  /// Replaces or turns a block.
  static void ChangeBlock(const VoxelInfo& cell, std::uint16_t data, std::uint8_t rotation);
  /// Whether `placed` may replace `replaced`. Only water and blocks that give way can be replaced.
  static bool CanBePlaced(const Voxel& replaced, const Voxel& placed);
};

/// A compact copy of a block type's properties, for loops over many cells: see Engine::Traits.
struct BlockTraits {
  Transparency transparency = Transparency::transparent;
  ColliderType collider = ColliderType::none;
  bool customMesh = false;
  bool hasStartBehaviour = false;
  /// The height of the block's box collider above the cell's floor, 0..1. It is 0 for a mesh
  /// collider, for no collider, and for a box higher than a cell.
  float solidHeight = 0;
  /// The shape that creatures treat the block as when they walk.
  enum class Form : std::uint8_t { box, low, stairs, fence } form = Form::box;
  float lowHeight = 0;  // the height of a Form::low block above the cell's floor
  /// Whether the block's look depends on its position: see Voxel::PrepareVoxel.
  bool dependsOnPosition = false;
  /// True for air, and for a visible cube that looks the same everywhere. The mesher's fast path
  /// handles these blocks, except for ice.
  bool ordinary = false;
};

/// Holds the id of the block in the player's hand.
class ExampleInventory : public engine::Component {
 public:
  static inline std::uint16_t HeldBlock = 1;
  DESCRIBE(ExampleInventory, engine::Component)
  void OnCreated() override;
};

}  // namespace Dunmarl
