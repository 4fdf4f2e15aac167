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

/// A box of cells, addressed by x, y and z from its lowest corner.
class BlueprintData : public engine::Resource {
 public:
  static constexpr std::string_view Extensions = ".blueprint";
  static std::shared_ptr<BlueprintData> FromFile(const std::string& file);
  /// Parses the form of Serialize. Logs an error and returns null if the text is damaged.
  static std::shared_ptr<BlueprintData> Deserialize(std::string_view text);
  /// Returns the stored form: the three sizes, then the ids and then the rotations, both run-length
  /// encoded as pairs of count and value. Each number is one UTF-16 unit of the text.
  std::string Serialize() const;

  BlueprintData() = default;
  /// Creates a box of empty cells.
  BlueprintData(int width, int height, int depth);

  int width = 0, height = 0, depth = 0;    // the blueprint's size in cells along x, y and z
  std::vector<std::uint16_t> voxelsArray;  // block ids; z runs fastest, then y, then x
  std::vector<std::uint8_t> rotationsArray;
  std::size_t At(int x, int y, int z) const { return (std::size_t(x) * height + y) * depth + z; }

  /// Returns the block id at a position relative to the middle cell, or 0 outside the box. Writes
  /// the cell's rotation if `rotation` isn't null.
  std::uint16_t GetVoxel(engine::vec3 localPosition, std::uint8_t* rotation = nullptr) const;
  /// Counts the cells that aren't empty.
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
/// Loads a blueprint from content/Blueprints/. Returns null if there is none of that name.
inline std::shared_ptr<BlueprintData> ReadDataFromResources(const std::string& name) {
  return engine::Load<BlueprintData>("Blueprints/" + name);
}
}  // namespace BlueprintDataFiles

}  // namespace Dunmarl
