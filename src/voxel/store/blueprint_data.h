// Buildings and other pieces of a world, as content/Blueprints/ holds them. They are built from the
// drawings in tools/blueprints/.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/resources.h"

namespace Dunmarl {

/// A box of cells, asked by x, y and z from its low corner.
class BlueprintData : public engine::Resource {
 public:
  static constexpr std::string_view Extensions = ".blueprint";
  static std::shared_ptr<BlueprintData> FromFile(const std::string& file);
  /// None, with a message, if the text is damaged.
  static std::shared_ptr<BlueprintData> Deserialize(std::string_view text);
  /// The three sizes, then runs of equal ids, then runs of equal rotations, each as a pair of how
  /// many and what; every number is one UTF-16 unit of the text.
  std::string Serialize() const;

  BlueprintData() = default;
  /// Of empty cells.
  BlueprintData(int width, int height, int depth);

  int width = 0, height = 0, depth = 0;    // along x, y and z
  std::vector<std::uint16_t> voxelsArray;  // block ids; z runs fastest, then y, then x
  std::vector<std::uint8_t> rotationsArray;
  std::size_t At(int x, int y, int z) const { return (std::size_t(x) * height + y) * depth + z; }

  /// The block of a cell that is given as seen from the middle one, and how it is turned. 0
  /// outside.
  std::uint16_t GetVoxel(engine::vec3 localPosition, std::uint8_t* rotation = nullptr) const;
  /// Of the cells that aren't empty.
  int GetBlockCount() const;
  /// Calls `action(id, x, y, z)` for each cell, in the order of the arrays.
  template <class Action>
  void ForEachVoxel(const Action& action) const {
    std::size_t at = 0;
    for (int x = 0; x < width; ++x)
      for (int y = 0; y < height; ++y)
        for (int z = 0; z < depth; ++z) action(voxelsArray[at++], x, y, z);
  }
};

namespace BlueprintDataFiles {
/// None if there is no blueprint of that name.
inline std::shared_ptr<BlueprintData> ReadDataFromResources(const std::string& name) {
  return engine::Load<BlueprintData>("Blueprints/" + name);
}
}  // namespace BlueprintDataFiles

}  // namespace Dunmarl
