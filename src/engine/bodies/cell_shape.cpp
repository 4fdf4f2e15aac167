#include "engine/bodies/cell_shape.h"

#include <array>
#include <bit>

namespace engine {

CellShape::CellShape(const Solid& solid, int count, const btVector3& corner, const btVector3& cell)
    : solid_(solid), count_(std::min(count, 62)), corner_(corner), cell_(cell) {
  m_shapeType = ShapeType;
}

void CellShape::getAabb(const btTransform& at, btVector3& low, btVector3& high) const {
  btTransformAabb(corner_, corner_ + cell_ * btScalar(count_), 0, at, low, high);
}

bool CellShape::Contains(const btVector3& point) const {
  btVector3 p = (point - corner_) / cell_;
  int cell[3];
  for (int i = 0; i < 3; ++i) {
    if (!(p[i] >= 0 && p[i] < count_)) return false;
    cell[i] = static_cast<int>(p[i]);
  }
  return p[1] - cell[1] < solid_(cell[0], cell[1], cell[2]);
}

const std::vector<CellShape::Block>& CellShape::BlocksNear(const btVector3& low,
                                                           const btVector3& high) const {
  static std::vector<Block> blocks;
  blocks.clear();
  // The box is enlarged by this fraction of a cell, so that cells that it only touches are found,
  // too.
  constexpr float Reach = 0.01f;
  int first[3], last[3];
  for (int i = 0; i < 3; ++i) {
    float from = (low[i] - corner_[i]) / cell_[i], to = (high[i] - corner_[i]) / cell_[i];
    if (!(to >= -Reach && from <= count_ + Reach)) return blocks;
    first[i] = std::min(static_cast<int>(std::max(from - Reach, 0.0f)), count_ - 1);
    last[i] = static_cast<int>(std::clamp(to + Reach, 0.0f, count_ - 1.0f));
  }

  struct LowCell {
    int x, y, z;
    float height;
  };
  static std::vector<LowCell> lowCells;
  lowCells.clear();

  // In `rows`, each row of cells along x is a word with one bit for each cell. MaxRows is the
  // largest number of rows along y and z, with a border of one cell around the box.
  constexpr int MaxRows = 64;
  static std::array<std::uint64_t, MaxRows * MaxRows> rows;
  auto row = [&](int y, int z) -> std::uint64_t& {
    return rows[(z - first[2] + 1) * MaxRows + y - first[1] + 1];
  };
  for (int z = first[2] - 1; z <= last[2] + 1; ++z)
    for (int y = first[1] - 1; y <= last[1] + 1; ++y) {
      bool outsideZ = z < first[2] || z > last[2], outsideY = y < first[1] || y > last[1];
      if (outsideY && outsideZ) continue;
      int border = outsideY || outsideZ ? 0 : 1;
      std::uint64_t bits = 0;
      for (int x = first[0] - border; x <= last[0] + border; ++x) {
        float height = solid_(x, y, z);
        if (height >= 1)
          bits |= std::uint64_t{1} << (x - first[0] + 1);
        else if (height > 0 && border && x >= first[0] && x <= last[0])
          lowCells.push_back({x, y, z, height});
      }
      row(y, z) = bits;
    }

  const std::uint64_t inside = ((std::uint64_t{1} << (last[0] - first[0] + 1)) - 1) << 1;
  for (int z = first[2]; z <= last[2]; ++z)
    for (int y = first[1]; y <= last[1]; ++y) {
      const std::uint64_t all = row(y, z);
      const std::uint64_t neighbours[6] = {all << 1,      all >> 1,      row(y - 1, z),
                                           row(y + 1, z), row(y, z - 1), row(y, z + 1)};
      for (std::uint64_t left = all & inside; left;) {
        int start = std::countr_zero(left);
        unsigned open = 0;
        // Neighbouring cells are joined to one block if they are open on the same sides. `same` has
        // one bit for each cell from `start` on, which is set if the cell belongs to this block.
        std::uint64_t same = left >> start;
        for (int side = 0; side < 6; ++side) {
          bool isOpen = !(neighbours[side] >> start & 1);
          open |= unsigned{isOpen} << side;
          same &= isOpen ? ~(neighbours[side] >> start) : neighbours[side] >> start;
        }
        int length = std::countr_one(same);
        left &= ~(((std::uint64_t{1} << length) - 1) << start);
        if (!open) continue;
        int x = first[0] + start - 1;
        blocks.push_back({corner_ + btVector3(x, y, z) * cell_,
                          corner_ + btVector3(x + length, y + 1, z + 1) * cell_, open});
      }
    }
  for (const auto& [x, y, z, height] : lowCells) {
    const bool isOpen[6] = {solid_(x - 1, y, z) < height, solid_(x + 1, y, z) < height,
                            solid_(x, y - 1, z) < 1,      true,
                            solid_(x, y, z - 1) < height, solid_(x, y, z + 1) < height};
    unsigned open = 0;
    for (int side = 0; side < 6; ++side) open |= unsigned{isOpen[side]} << side;
    blocks.push_back({corner_ + btVector3(x, y, z) * cell_,
                      corner_ + btVector3(x + 1, y + height, z + 1) * cell_, open});
  }
  return blocks;
}

void CellShape::processAllTriangles(btTriangleCallback* callback, const btVector3& low,
                                    const btVector3& high) const {
  for (const Block& block : BlocksNear(low, high))
    for (int axis = 0; axis < 3; ++axis)
      for (bool far : {false, true}) {
        if (!block.Open(axis, far)) continue;
        int u = (axis + 1) % 3, v = (axis + 2) % 3;
        if (!far) std::swap(u, v);  // keeps the triangles facing outward
        btVector3 corners[4];
        for (int i = 0; i < 4; ++i) {
          corners[i][axis] = far ? block.high[axis] : block.low[axis];
          corners[i][u] = i == 1 || i == 2 ? block.high[u] : block.low[u];
          corners[i][v] = i >= 2 ? block.high[v] : block.low[v];
        }
        btVector3 lower[3] = {corners[0], corners[1], corners[2]};
        btVector3 upper[3] = {corners[0], corners[2], corners[3]};
        callback->processTriangle(lower, 0, 0);
        callback->processTriangle(upper, 0, 0);
      }
}

bool CellShape::Ray(const btVector3& from, const btVector3& direction, float length,
                    float& distance, btVector3& normal) const {
  // Clips the ray to the grid, and then follows it from cell to cell.
  btVector3 high = corner_ + cell_ * btScalar(count_);
  float start = 0, end = length;
  int entered = -1;
  for (int i = 0; i < 3; ++i) {
    if (direction[i] == 0) {
      if (from[i] < corner_[i] || from[i] >= high[i]) return false;
      continue;
    }
    float a = (corner_[i] - from[i]) / direction[i], b = (high[i] - from[i]) / direction[i];
    if (a > b) std::swap(a, b);
    if (a > start) {
      start = a;
      entered = i;
    }
    end = std::min(end, b);
  }
  if (start > end) return false;

  int cell[3], step[3];
  float next[3], cellLength[3];  // distances along the ray: to the next border, and between borders
  for (int i = 0; i < 3; ++i) {
    float at = (from[i] + direction[i] * start - corner_[i]) / cell_[i];
    cell[i] = std::clamp(static_cast<int>(std::floor(at)), 0, count_ - 1);
    if (i == entered) cell[i] = direction[i] > 0 ? 0 : count_ - 1;
    step[i] = direction[i] > 0 ? 1 : -1;
    cellLength[i] = direction[i] == 0 ? INFINITY : cell_[i] / std::abs(direction[i]);
    float border = corner_[i] + cell_[i] * (cell[i] + (direction[i] > 0));
    next[i] = direction[i] == 0 ? INFINITY : (border - from[i]) / direction[i];
  }
  // True if the ray, at the distance `at`, is inside the solid lower part of a cell.
  auto within = [&](float height, int y, float at) {
    return height >= 1 ||
           (height > 0 && from[1] + direction[1] * at < corner_[1] + (y + height) * cell_[1]);
  };
  // If the ray starts inside a solid cell, or comes from one of a neighbouring grid, it hits
  // nothing until it has left the solid cells.
  int before[3] = {cell[0], cell[1], cell[2]};
  if (entered >= 0) before[entered] -= step[entered];
  bool inSolid = within(solid_(before[0], before[1], before[2]), before[1], start);
  normal.setZero();
  int axis = entered;
  for (float at = start;;) {
    float height = solid_(cell[0], cell[1], cell[2]);
    bool solid = within(height, cell[1], at);
    if (solid && !inSolid) {
      distance = at;
      normal[axis] = static_cast<float>(-step[axis]);
      return true;
    }
    axis = next[0] < next[1] ? (next[0] < next[2] ? 0 : 2) : (next[1] < next[2] ? 1 : 2);
    at = next[axis];
    inSolid = within(height, cell[1], std::min(at, end));
    if (inSolid && !solid) {  // entered a partly solid cell through its top
      distance = (corner_[1] + (cell[1] + height) * cell_[1] - from[1]) / direction[1];
      normal[1] = 1;
      return true;
    }
    cell[axis] += step[axis];
    next[axis] += cellLength[axis];
    if (at > end || cell[axis] < 0 || cell[axis] >= count_) return false;
  }
}

}  // namespace engine
