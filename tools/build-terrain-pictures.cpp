// Draws what a landscape looks like: for ten seeds a map, and the view of somebody who stands
// there.
//
//   build/everyday/tools/build-terrain-pictures terrain/desert desert.png [first seed]
//
// Cells are drawn in one colour each, so that no graphics are needed.
#include <fstream>
#include <iostream>
#include <unordered_map>

#include "engine/core/template.h"
#include "engine/graphics/texture.h"
#include "voxel/terrain/common_terrain_generator.h"

using namespace engine;
using namespace Dunmarl;

namespace {

const std::unordered_map<int, vec3> colors{
    {1, {134, 96, 67}},     {2, {110, 178, 72}},    {5, {136, 138, 142}},   {6, {112, 80, 48}},
    {9, {62, 132, 52}},     {12, {58, 120, 200}},   {41, {240, 246, 250}},  {67, {42, 150, 60}},
    {68, {40, 92, 66}},     {69, {126, 94, 56}},    {72, {84, 58, 38}},     {74, {170, 160, 150}},
    {101, {232, 214, 158}}, {150, {240, 70, 70}},   {151, {250, 210, 60}},  {152, {250, 250, 250}},
    {153, {230, 120, 220}}, {159, {130, 200, 80}},  {262, {255, 0, 255}},   {771, {74, 76, 84}},
    {772, {236, 232, 220}}, {1277, {200, 130, 40}}, {1555, {170, 212, 240}}};

vec3 ColorOf(std::uint16_t id) {
  auto known = colors.find(id);
  return known == colors.end() ? vec3{230, 140, 60} : known->second;
}

bool IsPlant(std::uint16_t id) { return (id >= 150 && id <= 159) || id == 140 || id == 141; }

/// A piece of a world around its middle.
class Land {
 public:
  static constexpr int Chunks = 20, Layers = 6, Side = 16, Half = Chunks * Side / 2;

  Land(CommonTerrainGenerator& generator, int seed) : chunks_(Chunks * Layers * Chunks) {
    for (int y = 0; y < Layers; ++y)
      for (int z = 0; z < Chunks; ++z)
        for (int x = 0; x < Chunks; ++x) {
          auto& chunk = chunks_[Place(x, y, z)];
          chunk.Reset({x - Chunks / 2, y, z - Chunks / 2}, Side);
          if (x > 0) chunk.Link(Direction::left, chunks_[Place(x - 1, y, z)]);
          if (y > 0) chunk.Link(Direction::down, chunks_[Place(x, y - 1, z)]);
          if (z > 0) chunk.Link(Direction::back, chunks_[Place(x, y, z - 1)]);
          generator.GenerateVoxelData(seed, chunk);
        }
  }
  /// NotLoaded outside.
  std::uint16_t At(int x, int y, int z) const {
    x += Half;
    z += Half;
    if (x < 0 || y < 0 || z < 0 || x >= 2 * Half || z >= 2 * Half || y >= Layers * Side)
      return NotLoaded;
    return chunks_[Place(x / Side, y / Side, z / Side)].GetVoxelSimple(x % Side, y % Side,
                                                                       z % Side);
  }
  /// Of the highest cell with anything but air and small plants.
  int Height(int x, int z) const {
    int y = Layers * Side - 1;
    while (y > 0 && (At(x, y, z) == 0 || IsPlant(At(x, y, z)))) --y;
    return y;
  }

 private:
  static int Place(int x, int y, int z) { return x + Chunks * (y + Layers * z); }
  std::vector<ChunkCells> chunks_;
};

/// A piece of the whole picture, row 0 on top.
struct Frame {
  Texture& picture;
  int left, top, width, height;
  void Set(int x, int y, vec3 color) const {
    color = glm::clamp(color, 0.0f, 255.0f);
    picture.Set(left + x, picture.Height() - 1 - top - y,
                {std::uint8_t(color.x), std::uint8_t(color.y), std::uint8_t(color.z), 255});
  }
};

void DrawMap(const Land& land, const Frame& frame) {
  for (int row = 0; row < frame.height; ++row)
    for (int column = 0; column < frame.width; ++column) {
      int x = column - frame.width / 2, z = frame.height / 2 - row;
      int y = land.Height(x, z);
      float slope = float(y - land.Height(x - 1, z + 1));
      float light = 0.75f + float(y) / 160 + std::clamp(slope * 0.06f, -0.25f, 0.25f);
      frame.Set(column, row, ColorOf(land.At(x, y, z)) * light);
    }
}

/// The ray meets the stalk in the middle of a plant's cell.
bool MeetsStalk(vec3 eye, vec3 direction, const int cell[3]) {
  vec2 from(eye.x - float(cell[0]) - 0.5f, eye.z - float(cell[2]) - 0.5f);
  vec2 to(direction.x, direction.z);
  float way = -glm::dot(from, to) / glm::dot(to, to);
  float height = eye.y + direction.y * way - float(cell[1]);
  return glm::length(from + to * way) < 0.16f && height > 0 && height < 0.6f;
}

/// What a ray meets, in the colours of a day with haze.
vec3 Look(const Land& land, vec3 eye, vec3 direction) {
  constexpr float Sight = 110;
  const vec3 sky = glm::mix(vec3(196, 226, 246), vec3(96, 168, 236), Clamp01(direction.y * 1.6f));
  vec3 water(0);
  float clear = 1;  // of the light that still comes through
  int cell[3], step[3];
  float next[3], delta[3];
  for (int i = 0; i < 3; ++i) {
    cell[i] = int(std::floor(eye[i]));
    step[i] = direction[i] < 0 ? -1 : 1;
    delta[i] = 1 / std::max(std::abs(direction[i]), 1e-6f);
    next[i] = (direction[i] < 0 ? eye[i] - float(cell[i]) : float(cell[i]) + 1 - eye[i]) * delta[i];
  }
  for (float way = 0; way < Sight;) {
    int axis = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
    way = next[axis];
    next[axis] += delta[axis];
    cell[axis] += step[axis];
    std::uint16_t id = land.At(cell[0], cell[1], cell[2]);
    if (id == NotLoaded) break;
    if (id == 0 || (id == 12 && clear < 1)) continue;
    if (IsPlant(id) && !MeetsStalk(eye, direction, cell)) continue;
    constexpr float Sides[] = {0.78f, 1.0f, 0.66f};
    float light = axis == 1 && step[1] > 0 ? 0.5f : Sides[axis];
    unsigned grain = unsigned(cell[0] * 73 + cell[1] * 179 + cell[2] * 283) * 2654435761u >> 28;
    vec3 color = ColorOf(id) * light * (0.95f + float(grain) * 0.006f);
    color = glm::mix(color, sky, Clamp01((way - 55) / (Sight - 55)));
    if (id != 12) return water + color * clear;
    water = color * 0.7f;
    clear = 0.3f;
  }
  return water + sky * clear;
}

void DrawView(const Land& land, vec3 eye, float yaw, float pitch, const Frame& frame) {
  const quat turn = FromEuler({pitch, yaw, 0});
  for (int row = 0; row < frame.height; ++row)
    for (int column = 0; column < frame.width; ++column) {
      vec3 ahead{float(column - frame.width / 2), float(frame.height / 2 - row),
                 float(frame.height) * 0.85f};
      frame.Set(column, row, Look(land, eye, turn * glm::normalize(ahead)));
    }
}

/// How many of the directions show things that are neither near nor sky.
float Depth(const Land& land, vec3 eye, float yaw) {
  float sum = 0;
  for (int i = -20; i <= 20; ++i) {
    vec3 to = FromEuler({0, yaw + float(i), 0}) * Forward;
    float way = 1;
    while (way < 90 && land.At(int(std::floor(eye.x + to.x * way)), int(eye.y),
                               int(std::floor(eye.z + to.z * way))) == 0)
      ++way;
    sum += way;
  }
  return sum;
}

void PrintShares(const Land& land, int seed) {
  int sea = 0, woods = 0, road = 0, high = 0, all = 0;
  for (int z = -Land::Half; z < Land::Half; ++z)
    for (int x = -Land::Half; x < Land::Half; ++x, ++all) {
      int y = land.Height(x, z), id = land.At(x, y, z);
      sea += id == 12 || id == 1555;
      woods += id == 9 || id == 67 || id == 68;
      road += id == 771 || id == 772;
      high += y > 35;
    }
  auto percent = [&](int count) { return count * 100 / all; };
  std::cout << "seed " << seed << ": sea " << percent(sea) << " %, below trees " << percent(woods)
            << " %, road " << percent(road) << " %, mountains " << percent(high) << " %\n";
}

}  // namespace

int main(int count, char** arguments) {
  Resources::MountContent();
  auto landscape = count > 2 ? Load<Template>(arguments[1]) : nullptr;
  auto* generator = landscape ? landscape->Get<CommonTerrainGenerator>() : nullptr;
  if (!generator) {
    std::cerr << "Usage: build-terrain-pictures terrain/<name> <picture.png> [first seed]\n";
    return 1;
  }
  constexpr int Seeds = 10, Columns = 2, Map = 300, Wide = 480, High = 300, Gap = 4;
  Texture picture(Columns * (Map + Wide + 2 * Gap), Seeds / Columns * (High + Gap));
  for (int i = 0; i < Seeds; ++i) {
    int seed = (count > 3 ? std::stoi(arguments[3]) : 1000) + i * 6007;
    Land land(*generator, seed);
    PrintShares(land, seed);
    int left = i % Columns * (Map + Wide + 2 * Gap), top = i / Columns * (High + Gap);
    DrawMap(land, {picture, left, top, Map, High});
    vec3 eye(0.5f, float(land.Height(0, 0)) + 2.7f, 0.5f);
    float yaw = 0;
    for (float other = 0; other < 360; other += 30)
      if (Depth(land, eye, other) > Depth(land, eye, yaw)) yaw = other;
    DrawView(land, eye, yaw, 4, {picture, left + Map + Gap, top, Wide, High});
  }
  std::ofstream file(arguments[2], std::ios::binary);
  file << picture.ToPng();
  return file.flush() ? 0 : 1;
}
