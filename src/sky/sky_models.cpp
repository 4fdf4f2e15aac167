// The clouds and the stars.
#include <random>

#include "common/core/noise.h"
#include "engine/graphics/renderer.h"

namespace {
using engine::vec2;
using engine::vec3;

/// One of four tiles, each 215 units wide, that form a layer of block-shaped clouds. The tiles lie
/// side by side as children of one object. Their edges fit together, also those of the last and the
/// first.
///
/// The sky is drawn without a depth test, so the nearest faces must be drawn first. From below and
/// above, the flat faces (the first triangle list) are always nearer than the sides (the second
/// one).
class CloudTile : public engine::Model {
 public:
  DESCRIBE(CloudTile, Model)

  void OnCreated() override {
    mesh = std::make_shared<engine::Mesh>();
    mesh->triangles.resize(2);
    // The tile's first column in the pattern of the clouds. Tile 0 shows the last columns.
    int first = (Tiles - Owner().SiblingIndex()) * Columns;
    for (int x = 0; x < Columns; ++x)
      for (int z = 0, end; z < Rows; z = end) {
        // Up to four equal cells in a row become one block.
        constexpr int MaxLength = 4;
        Cell cell = CellAt(first + x, z);
        for (end = z + 1; end < Rows && end < z + MaxLength && CellAt(first + x, end) == cell;
             ++end) {
        }
        if (cell.covered)
          AddBlock(cell, {x, z - Rows / 2}, end - z, !CellAt(first + x, z - 1).covered,
                   !CellAt(first + x, end).covered);
      }
    mesh->Changed();
  }

 private:
  static constexpr int Tiles = 4, Columns = 20, Rows = 64;
  static constexpr float Size = 215.0f / Columns;

  struct Cell {
    bool covered;      // by a cloud
    bool left, right;  // whether the cloud has a side face on its left and right
    bool operator==(const Cell&) const = default;
  };
  static bool Covered(int x, int z) {
    static const Common::Utils::AltPerlin noise(Columns);  // its pattern repeats after four tiles
    return noise.perlin(x * 0.25f, (z + 1) * 0.25f, 0.5f) > 0.58f;
  }
  static Cell CellAt(int x, int z) {
    if (!Covered(x, z)) return {};
    return {true, !Covered(x - 1, z), !Covered(x + 1, z)};
  }

  void AddBlock(const Cell& cell, vec2 position, int length, bool back, bool front) {
    const vec3 right(Size, 0, 0), forward(0, 0, Size * length), up(0, 7, 0),
        across = right + forward;
    const vec3 corner = vec3(position.x, 0, position.y) * Size;
    auto add = [&](vec3 a, vec3 b, vec3 c, vec3 d, int list) {
      mesh->AddQuad(corner + a, corner + b, corner + c, corner + d, {0, 0}, {1, 1}, {}, list);
    };
    add({}, right, across, forward, 0);
    add(up, up + forward, up + across, up + right, 0);
    if (cell.right) add(right, right + up, across + up, across, 1);
    if (cell.left) add(forward, forward + up, up, {}, 1);
    if (front) add(across, across + up, forward + up, forward, 1);
    if (back) add({}, up, right + up, right, 1);
  }
};
REGISTER_COMPONENT(CloudTile)

/// Stars in all directions, too far away for the player to come near them.
class Stars : public engine::Model {
 public:
  int count = 900;
  float size = 0.25f;  // the angular size of the largest star, in degrees
  DESCRIBE(Stars, Model, count, size)

  void OnCreated() override {
    // The distance of the stars from the middle of the sky, in units.
    constexpr float Distance = 50000;
    std::mt19937 random(7);
    auto random01 = [&] { return static_cast<float>(random()) / static_cast<float>(random.max()); };
    mesh = std::make_shared<engine::Mesh>();
    for (int i = 0; i < count; ++i) {
      vec3 to;
      do to = vec3(random01(), random01(), random01()) * 2.0f - 1.0f;
      while (glm::dot(to, to) > 1 || glm::dot(to, to) < 0.01f);
      float bright = random01() * random01();
      float half = glm::radians(size) * Distance * (0.5f + 0.5f * bright) / 2;
      engine::quat turn = engine::LookRotation(to);
      vec3 center = glm::normalize(to) * Distance;
      vec3 right = turn * engine::Right * half, up = turn * engine::Up * half;
      float warm = random01() * 0.15f;
      mesh->AddQuad(center - right - up, center - right + up, center + right + up,
                    center + right - up, vec2(0), vec2(1),
                    {0.85f + warm, 0.92f, 1 - warm, 0.35f + 0.65f * bright});
    }
    mesh->Changed();
  }
};
REGISTER_COMPONENT(Stars)
}  // namespace
