// Reads the files in content/blocks/. Each holds the block types of one category. A feature can
// also keep its blocks in a block.xml in its own folder.
//
//   <blocks blockCategory="organic" VMaterial="blocks/sheet">
//     <Voxel index="6" VName="Oak trunk" VCustomSides="true" VTexture="1 30, 1 30, 2 30"/>
//     <group priority="20" VCustomMesh="true">
//       <each> <TorchVoxelEvents torchLightTemplate="block-objects/torch-light"/> </each>
//       <Voxel index="390" VName="Torch" VMesh="blocks/models/torch"/>
//       <Voxel index="391" VName="Lantern" VMesh="blocks/models/lantern"/>
//     </group>
//   </blocks>
//
// Attributes of the file or of a group are defaults for the records in it, and the children of
// <each> are copied into each record. A record's children are its behaviour and other components. A
// block without a behaviour gets DefaultVoxelEvents, except for the empty block 0. The picture
// blocks/icons/<index>, if it exists, is the block's icon. A class derived from Voxel can be used
// in place of Voxel.
#pragma once

#include "engine/core/resources.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

class BlockFile : public engine::Resource {
 public:
  static constexpr std::string_view Extensions = ".xml";
  static std::shared_ptr<BlockFile> FromFile(const std::string& file);
  /// Parses the text of a block file; null if it isn't valid XML. `name` is the file name shown in
  /// error messages.
  static std::shared_ptr<BlockFile> FromText(std::string_view text, const std::string& name);
  /// Loads the block files of a folder, and every block.xml anywhere in content/.
  static std::vector<std::shared_ptr<BlockFile>> All(std::string_view folder = "blocks");
  ~BlockFile() override;

  /// The file's block types in order, as prototype objects named "block_<id>".
  const std::vector<engine::Ref<Voxel>>& Blocks() const { return blocks_; }
  /// The number of errors in the text. Each was logged with file and line.
  int Problems() const { return problems_; }

 private:
  std::vector<engine::Ref<Voxel>> blocks_;
  int problems_ = 0;
};

}  // namespace Dunmarl
