// Draws a landscape for ten seeds: a map of each, and the view of a player in its middle.
//
//   build/everyday/tools/build-terrain-pictures terrain/desert desert.png [first seed [x z]]
#include <fstream>
#include <iostream>
#include <unordered_map>

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/graphics/air.h"
#include "engine/graphics/window.h"
#include "options/global_settings.h"
#include "ports/world_folders.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"
#include "voxel/types/block_file.h"

using namespace engine;
using namespace Dunmarl;

namespace {

/// Returns the average colour of a block's upper side.
vec3 ColorOf(std::uint16_t id) {
  // The table is built once, on the first call, so content must be mounted by then. It holds only
  // blocks listed in the block files.
  static const auto colors = [] {
    std::unordered_map<int, vec3> colors;
    auto sheet = Load<Texture>("blocks/sheet");
    for (const auto& file : BlockFile::All())
      for (Voxel* block : file->Blocks()) {
        // The offset counts in tiles of 32 pixels, so column 3 starts at pixel 96.
        vec2 tile = Dunmarl::Engine::GetTextureOffset(*block, int(Facing::up)) * 32.0f;
        vec3 sum(0);
        for (int i = 0; i < 32 * 32; ++i) {
          Pixel pixel = sheet->Get(int(tile.x) + i % 32, int(tile.y) + i / 32);
          sum += vec3(pixel.r, pixel.g, pixel.b);
        }
        colors[block->index] = sum / 1024.0f;
      }
    return colors;
  }();
  // Throws for an id that has no entry in the table.
  return colors.at(id);
}

// Height looks through these ids, so they neither raise the ground nor colour the map.
bool IsPlant(std::uint16_t id) { return (id >= 150 && id < 170) || id == 140 || id == 141; }

/// The generated terrain around a position. Its coordinates are relative to that position.
class Land {
 public:
  static constexpr int Chunks = 20, Layers = 6, Side = 16, Half = Chunks * Side / 2;

  // Splits the centre into a chunk and a cell within it. For centerX = 37, the middle chunk is 37
  // >> 4 = 2 and the shift is 5 + 160 = 165. At(0, ...) then reads chunk 165 / 16 = 10 of the row,
  // cell 5, which is 2 * 16 + 5 = 37 in the world. The shift and the mask also work for negative
  // centres: -3 gives chunk -1, cell 13.
  Land(CommonTerrainGenerator& generator, int seed, int centerX, int centerZ)
      : shiftX_((centerX & 15) + Half),
        shiftZ_((centerZ & 15) + Half),
        chunks_(Chunks * Layers * Chunks) {
    // Each axis runs upwards, so the left, lower and back neighbours are already generated when a
    // chunk is linked to them.
    for (int y = 0; y < Layers; ++y)
      for (int z = 0; z < Chunks; ++z)
        for (int x = 0; x < Chunks; ++x) {
          auto& chunk = chunks_[IndexOf(x, y, z)];
          chunk.Reset({x - Chunks / 2 + (centerX >> 4), y, z - Chunks / 2 + (centerZ >> 4)}, Side);
          if (x > 0) chunk.Link(Direction::left, chunks_[IndexOf(x - 1, y, z)]);
          if (y > 0) chunk.Link(Direction::down, chunks_[IndexOf(x, y - 1, z)]);
          if (z > 0) chunk.Link(Direction::back, chunks_[IndexOf(x, y, z - 1)]);
          generator.GenerateVoxelData(seed, chunk);
        }
  }
  /// Returns the block in a cell, or NotLoaded if the cell isn't a part of this terrain.
  std::uint16_t At(int x, int y, int z) const {
    // Only x and z are relative to the centre; y is the height in the world. The range check has
    // to precede the division, because -1 / 16 is 0 and would select a chunk inside the terrain.
    x += shiftX_;
    z += shiftZ_;
    if (x < 0 || y < 0 || z < 0 || x >= 2 * Half || z >= 2 * Half || y >= Layers * Side)
      return NotLoaded;
    return chunks_[IndexOf(x / Side, y / Side, z / Side)].GetVoxelSimple(x % Side, y % Side,
                                                                         z % Side);
  }
  /// Returns the height of the highest block that isn't a small plant.
  int Height(int x, int z) const {
    // Searches downwards and stops at 0, so an empty column also returns 0.
    int y = Layers * Side - 1;
    while (y > 0 && (At(x, y, z) == 0 || IsPlant(At(x, y, z)))) --y;
    return y;
  }

 private:
  static int IndexOf(int x, int y, int z) { return x + Chunks * (y + Layers * z); }
  int shiftX_, shiftZ_;
  std::vector<ChunkCells> chunks_;
};

/// A rectangle in the output picture, in which row 0 is at the top.
struct Frame {
  Texture& picture;
  int left, top, width, height;
  void Set(int x, int y, vec3 color) const {
    // Light can push a channel above 255, and converting such a float to a byte is undefined.
    color = glm::clamp(color, 0.0f, 255.0f);
    // The texture counts its rows from the bottom, hence the flip.
    picture.Set(left + x, picture.Height() - 1 - top - y,
                {std::uint8_t(color.x), std::uint8_t(color.y), std::uint8_t(color.z), 255});
  }
};

// Draws one pixel per column of blocks, with the centre in the middle and z growing towards the
// top.
void DrawMap(const Land& land, const Frame& frame) {
  for (int row = 0; row < frame.height; ++row)
    for (int column = 0; column < frame.width; ++column) {
      int x = column - frame.width / 2, z = frame.height / 2 - row;
      int y = land.Height(x, z);
      // Compares the ground with its neighbour to the upper left on the map, so slopes look lit
      // from there. At height 32, a rise of 2 gives 0.75 + 0.2 + 0.12 = 1.07.
      float slope = float(y - land.Height(x - 1, z + 1));
      float light = 0.75f + float(y) / 160 + std::clamp(slope * 0.06f, -0.25f, 0.25f);
      frame.Set(column, row, ColorOf(land.At(x, y, z)) * light);
    }
}

/// A world with the given seed, rendered as in the game.
class World : WorldFolders {
 public:
  World(const Template& landscape, int seed) : seed_(seed), engine_(Instantiate(landscape)) {
    Dunmarl::Engine::ResetWorld();
    // The object stays inactive until its components have their settings.
    engine_.SetActive(false);
    auto& chunks = engine_.Add<ChunkManager>();
    chunks.ChunkObject = Load<Template>("voxel/chunk");
    chunks.tileset = Load<Texture>("blocks/sheet");
    auto& engine = engine_.Add<Dunmarl::Engine>();
    engine.lSaveVoxelData = false;
    engine_.SetActive(true);
    auto& sun = CreateObject("sun").Add<Light>();
    sun.kind = Light::Kind::Sun;
    sun.color = {1, 0.957f, 0.84f, 1};
    sun.intensity = 0.6f;
    sun.Owner().SetRotation(FromEuler({50, -35, 0}));
    chunks.StartChunkSpawning();
  }
  // Clears the loop's state before the next seed's world is made.
  ~World() override { Loop::Reset(); }
  std::optional<int> LoadSeed(const std::string&) override { return seed_; }

  // Here `eye` is a position in the world, whereas Land and Interest count from the centre.
  void Draw(vec3 eye, float yaw, const Frame& frame) {
    auto& camera = CreateObject("camera").Add<Camera>();
    camera.Owner().Add<CameraHandle>();
    GlobalSettings::LoadSettings();
    camera.Owner().SetPosition(eye);
    camera.Owner().SetRotation(FromEuler({6, yaw, 0}));
    ChunkManager::SpawnChunks(Dunmarl::Engine::PositionToChunkIndex(eye));
    // The screen is read only after 60 steps of 0.02, which add up to 1.2.
    for (int i = 0; i < 60; ++i) Loop::Frame(0.02);
    auto seen = ReadScreen();
    for (int y = 0; y < frame.height; ++y)
      for (int x = 0; x < frame.width; ++x) {
        Pixel pixel = seen->Get(x, frame.height - 1 - y);
        frame.Set(x, y, vec3(pixel.r, pixel.g, pixel.b));
      }
  }

 private:
  int seed_;
  Object& engine_;
};

/// Rates the view in a direction. Blocks that are neither close nor hidden by haze rate highest.
float Interest(const Land& land, vec3 eye, float yaw) {
  constexpr float Haze = 36;
  float sum = 0;
  // Casts 61 level rays, one degree apart. A ray that hits a block at 30 adds 30, one at 2 adds 2,
  // and one that reaches the haze adds just 12.
  for (int i = -30; i <= 30; ++i) {
    vec3 direction = FromEuler({0, yaw + float(i), 0}) * Forward;
    float distance = 1;
    // Rounds down rather than towards zero, so that -0.5 falls into cell -1.
    while (distance < Haze && land.At(int(std::floor(eye.x + direction.x * distance)), int(eye.y),
                                      int(std::floor(eye.z + direction.z * distance))) == 0)
      ++distance;
    sum += distance < Haze ? distance : Haze / 3;
  }
  return sum;
}

void PrintShares(const Land& land, int seed) {
  int sea = 0, woods = 0, road = 0, high = 0, all = 0;
  for (int z = -Land::Half; z < Land::Half; ++z)
    for (int x = -Land::Half; x < Land::Half; ++x, ++all) {
      // The id is that of the ground, because Height skips plants.
      int y = land.Height(x, z), id = land.At(x, y, z);
      sea += id == 12 || id == 1555;
      woods += id == 9 || id == 67 || id == 68;
      road += id == 771 || id == 772;
      high += y > 35;
    }
  // Rounds down. The groups can overlap, as high ground may also lie below trees, so the shares
  // needn't add up to 100.
  auto percent = [&](int count) { return count * 100 / all; };
  std::cout << "seed " << seed << ": sea " << percent(sea) << " %, below trees " << percent(woods)
            << " %, road " << percent(road) << " %, mountains " << percent(high) << " %\n";
}

}  // namespace

int main(int count, char** arguments) {
  constexpr int Seeds = 10, Columns = 2, Map = 300, Wide = 480, High = 300, Gap = 4;
  Resources::MountContent();
  Clock::UseSteppedTime();
  // Without both arguments nothing is loaded, and the usage is printed.
  auto landscape = count > 2 ? Load<Template>(arguments[1]) : nullptr;
  if (!landscape || !landscape->Get<CommonTerrainGenerator>()) {
    std::cerr << "usage: build-terrain-pictures terrain/NAME PICTURE.png [FIRST-SEED [X Z]]\n";
    return 1;
  }
  if (!Window::Open("landscape", Wide, High, true)) return 1;
  auto number = [&](int i, int otherwise) {
    return count > i ? std::stoi(arguments[i]) : otherwise;
  };
  const int x = number(4, 0), z = number(5, 0);
  Texture picture(Columns * (Map + Wide + 2 * Gap), Seeds / Columns * (High + Gap));
  for (int i = 0; i < Seeds; ++i) {
    const int seed = number(3, 1000) + i * 6007;
    // Pictures fill a row before the next one starts: i = 3 is at left 788, top 304.
    const int left = i % Columns * (Map + Wide + 2 * Gap), top = i / Columns * (High + Gap);
    Land land(*landscape->Get<CommonTerrainGenerator>(), seed, x, z);
    PrintShares(land, seed);
    DrawMap(land, {picture, left, top, Map, High});
    // The block's upper side is at height + 1, which puts the eye 1.2 above the ground.
    vec3 eye(0, float(land.Height(0, 0)) + 2.2f, 0);
    float yaw = 0;
    // Tries twelve directions; on a tie the earlier one stays.
    for (float other = 0; other < 360; other += 30)
      if (Interest(land, eye, other) > Interest(land, eye, yaw)) yaw = other;
    // The world generates its own terrain from the same seed, so the eye moves from Land's
    // coordinates to the world's. The temporary World ends with this statement, before the next
    // seed begins.
    World(*landscape, seed)
        .Draw(eye + vec3(x, 0, z), yaw, {picture, left + Map + Gap, top, Wide, High});
  }
  std::ofstream file(arguments[2], std::ios::binary);
  file << picture.ToPng();
  return file.flush() ? 0 : 1;
}
