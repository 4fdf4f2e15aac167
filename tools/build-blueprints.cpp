// Turns the drawings in tools/blueprints/ into content/Blueprints/. Run it in the project's folder
// after changing one:  build/everyday/tools/build-blueprints
//
//   # What it is.
//   W = White plaster
//   D = Oak door, turned 1
//
//   ..WWWW
//   ..WWWW
//
//   ..WDWW
//   ..WWWW
//   again 2
//
// A letter is a block by its name, turned so many quarters clockwise. Layers follow from the ground
// up, each seen from above with z growing upwards: without a turn, stairs rise and beds have their
// heads that way, and furniture looks the other way; "again" repeats the last one. A point is empty;
// in the lowest layer, the ground stays there. In cities the left side looks to the middle.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>

#include "engine/core/values.h"
#include "voxel/store/blueprint_data.h"
#include "voxel/types/block_file.h"

using namespace engine;
using namespace Dunmarl;

namespace {

struct Cell {
  std::uint16_t block = 0;
  std::uint8_t rotation = 0;
};

std::map<std::string, std::uint16_t, std::less<>> BlocksByName() {
  std::map<std::string, std::uint16_t, std::less<>> blocks;
  for (const auto& file : BlockFile::All())
    for (Voxel* block : file->Blocks()) blocks[block->VName] = block->index;
  return blocks;
}

/// Throws what is wrong with the drawing.
BlueprintData Read(std::istream& drawing) {
  static const auto blocks = BlocksByName();
  std::map<char, Cell> cells{{'.', {}}};
  std::vector<std::vector<std::string>> layers(1);
  for (std::string line; std::getline(drawing, line);) {
    if (line.starts_with('#')) continue;
    if (line.empty()) {
      if (!layers.back().empty()) layers.emplace_back();
    } else if (line.starts_with("again")) {
      auto layer = layers.back();
      layers.insert(layers.end(), line.size() > 6 ? std::stoi(line.substr(6)) : 1, layer);
    } else if (line.substr(1, 3) == " = ") {
      auto comma = line.find(", turned ");
      auto block = blocks.find(line.substr(4, comma == line.npos ? comma : comma - 4));
      if (block == blocks.end()) throw std::runtime_error("no block for \"" + line + "\"");
      int turns = comma == line.npos ? 0 : std::stoi(line.substr(comma + 9));
      cells[line[0]] = {block->second, std::uint8_t(turns & 3)};
    } else {
      layers.back().push_back(line);
    }
  }
  if (layers.back().empty()) layers.pop_back();
  if (layers.empty()) throw std::runtime_error("nothing is drawn");

  const auto& ground = layers[0];
  const std::size_t width = ground[0].size();
  BlueprintData data(int(width), int(layers.size()), int(ground.size()));
  for (std::size_t y = 0; y < layers.size(); ++y) {
    const auto where = " in layer " + std::to_string(y + 1);
    if (layers[y].size() != ground.size())
      throw std::runtime_error(std::to_string(layers[y].size()) + " rows" + where);
    for (std::size_t row = 0; row < ground.size(); ++row) {
      const std::string& line = layers[y][row];
      if (line.size() != width) throw std::runtime_error("the row \"" + line + '"' + where);
      for (std::size_t x = 0; x < width; ++x) {
        auto cell = cells.find(line[x]);
        if (cell == cells.end())
          throw std::runtime_error(std::string("the letter ") + line[x] + where);
        auto at = data.At(int(x), int(y), int(ground.size() - 1 - row));
        data.voxelsArray[at] = cell->second.block;
        data.rotationsArray[at] = cell->second.rotation;
      }
    }
  }
  return data;
}

}  // namespace

int main() {
  Resources::MountContent();
  std::filesystem::create_directories("content/Blueprints");
  int failures = 0;
  for (const auto& entry : std::filesystem::directory_iterator("tools/blueprints")) {
    try {
      std::ifstream drawing(entry.path());
      auto name = "content/Blueprints/" + entry.path().stem().string() + ".blueprint";
      std::ofstream file(name, std::ios::binary);
      file << Read(drawing).Serialize();
      if (!file.flush()) throw std::runtime_error(name + " can't be written");
    } catch (const std::exception& error) {
      std::cerr << entry.path().string() << ": " << error.what() << '\n';
      ++failures;
    }
  }
  return failures ? 1 : 0;
}
