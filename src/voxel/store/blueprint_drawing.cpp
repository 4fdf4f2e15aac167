/*
 * Converts between blueprints and drawings in plain text, where a layer is a group of lines and a
 * letter stands for a cell. Read collects the definitions and the layers first and looks the
 * letters up afterwards, so a definition may stand below the rows that use it. Draw writes the
 * same form and hands out letters as it meets new kinds of cells. Both match names and ids through
 * one list of blocks, and throw if a block isn't in it.
 */
#include "voxel/store/blueprint_drawing.h"

#include <algorithm>
#include <map>

#include "engine/core/log.h"
#include "engine/core/values.h"
#include "voxel/types/block_file.h"

namespace Dunmarl::BlueprintDrawing {

namespace {
constexpr std::string_view Is = " = ", Turned = ", turned ", Again = "again";

struct Cell {
  std::uint16_t block = 0;
  std::uint8_t rotation = 0;
  auto operator<=>(const Cell&) const = default;
};
using Layer = std::vector<std::string>;

struct Block {
  std::string name;
  std::uint16_t id;
};
// The list is made at the first call and then kept, so it doesn't follow later changes to the
// block files.
const std::vector<Block>& Blocks() {
  static const auto all = [] {
    std::vector<Block> blocks;
    for (const auto& file : BlockFile::All())
      for (const Voxel* block : file->Blocks()) blocks.push_back({block->VName, block->index});
    return blocks;
  }();
  return all;
}

Cell ParseDefinition(const std::string& line) {
  const auto comma = line.find(Turned);
  // In "W = Stone, turned 2" the comma is at 9, so the name is the 5 characters from 4 on, and the
  // number starts at 18.
  const auto block = std::ranges::find(
      Blocks(), line.substr(4, comma == line.npos ? comma : comma - 4), &Block::name);
  if (block == Blocks().end()) throw std::runtime_error("no block for \"" + line + "\"");
  const int turns = comma == line.npos ? 0 : std::stoi(line.substr(comma + Turned.size()));
  return {block->id, std::uint8_t(turns & 3)};
}
}  // namespace

BlueprintData Read(std::istream& drawing) {
  std::map<char, Cell> cells{{'.', {}}};
  std::vector<Layer> layers(1);
  for (std::string line; std::getline(drawing, line);) {
    if (line.starts_with('#')) continue;
    if (line.empty()) {
      if (!layers.back().empty()) layers.emplace_back();
    } else if (line.starts_with(Again)) {
      // "again 3" adds three more copies of the layer right above it, and "again" alone adds one.
      // The last copy stays open for rows, so a blank line must come before the next layer.
      const auto layer = layers.back();
      layers.insert(layers.end(), line.size() > 6 ? std::stoi(line.substr(6)) : 1, layer);
    } else if (line.substr(1, 3) == Is) {
      cells[line[0]] = ParseDefinition(line);
    } else {
      layers.back().push_back(line);
    }
  }
  // A blank line at the end of the text has opened a layer in which nothing was drawn.
  if (layers.back().empty()) layers.pop_back();
  if (layers.empty()) throw std::runtime_error("nothing is drawn");

  const Layer& ground = layers[0];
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
        // The first row of a layer has the highest z: of 4 rows, row 0 gets z = 3.
        auto at = data.At(int(x), int(y), int(ground.size() - 1 - row));
        data.voxelsArray[at] = cell->second.block;
        data.rotationsArray[at] = cell->second.rotation;
      }
    }
  }
  return data;
}

std::string Draw(const BlueprintData& building) {
  std::map<Cell, char> letters{{{}, '.'}};
  // The letters 'a', '#' and '=' are missing, because they mark other kinds of lines.
  std::string free =
      "ABCDEFGHIJKLMNOPQRSTUVWXYZbcdefghijklmnopqrstuvwxyz0123456789"
      "+-*/<>()[]{}!?%&$@:;,_|~^'`\"\\";
  std::string key;
  auto letterOf = [&](Cell cell) {
    // Drops the rotation of an empty cell, so that it matches the entry for '.' and needs no block
    // of its own.
    if (cell.block == 0) cell = {};
    const auto known = letters.find(cell);
    if (known != letters.end()) return known->second;
    const auto block = std::ranges::find(Blocks(), cell.block, &Block::id);
    if (block == Blocks().end())
      throw std::runtime_error(engine::Join("there is no block ", cell.block));
    const std::string& name = block->name;
    if (free.empty()) throw std::runtime_error("there are more kinds of blocks than letters");
    const auto first = free.find(name[0]);  // the block's initial, if it is free
    // If the initial is taken, the first letter left is used: a second kind of cell with S gets A
    // if that is still free.
    const std::size_t chosen = first == free.npos ? 0 : first;
    const char letter = free[chosen];
    free.erase(chosen, 1);
    key += letter + std::string(Is) + name;
    if (cell.rotation) key += std::string(Turned) + std::to_string(cell.rotation);
    key += '\n';
    return letters[cell] = letter;
  };

  std::string drawn, last;
  int again = 0;
  auto repeat = [&] {
    if (again) drawn += engine::Join(Again, " ", std::exchange(again, 0), "\n");
  };
  for (int y = 0; y < building.height; ++y) {
    std::string layer;
    for (int z = building.depth - 1; z >= 0; --z) {
      for (int x = 0; x < building.width; ++x) {
        const auto at = building.At(x, y, z);
        layer +=
            letterOf({building.voxelsArray[at], std::uint8_t(building.rotationsArray[at] & 3)});
      }
      layer += '\n';
    }
    if (layer == last) {
      ++again;
      continue;
    }
    repeat();
    drawn += '\n' + layer;
    last = std::move(layer);
  }
  // Equal layers at the top have no different layer after them that would write their count.
  repeat();
  return key + drawn;
}

}  // namespace Dunmarl::BlueprintDrawing
