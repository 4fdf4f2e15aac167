// The files in content/blocks/: all block types of a category, one record each. A feature whose
// folder holds more than blocks has its own in a block.xml there.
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
// What is said of the file or of a group holds for all records in it that say nothing else; what
// stands in <each> is put into each record.
// Inside a record stand its behaviour and other components. Without a behaviour it gets
// DefaultVoxelEvents; the empty block 0 has none. A picture blocks/icons/<index> is its icon. A
// class derived from Voxel can take Voxel's place.
#pragma once

#include "engine/core/resources.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

class BlockFile : public engine::Resource {
 public:
  static constexpr std::string_view Extensions = ".xml";
  static std::shared_ptr<BlockFile> FromFile(const std::string& file);
  /// `name` stands for the file in messages.
  static std::shared_ptr<BlockFile> FromText(std::string_view text, const std::string& name);
  /// Those of a folder, and each block.xml of the whole game.
  static std::vector<std::shared_ptr<BlockFile>> All(std::string_view folder = "blocks");
  ~BlockFile() override;

  /// Prototypes named "block_<id>", in the order of the file.
  const std::vector<engine::Ref<Voxel>>& Blocks() const { return blocks_; }
  /// What was wrong in the text; each was logged with file and line.
  int Problems() const { return problems_; }

 private:
  std::vector<engine::Ref<Voxel>> blocks_;
  int problems_ = 0;
};

}  // namespace Dunmarl
