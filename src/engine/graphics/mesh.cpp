/*
 * Keeps a mesh's vertices and triangles in main memory and copies them to OpenGL buffers when they
 * are first drawn or have changed. Code that edits the public vectors ends with Changed, which
 * only recomputes the bounds and sets a flag; the next Bind does the upload. Bind leaves the
 * vertex array bound and returns the range that a draw call needs. The scratch vectors for packing
 * are static and shared between meshes, so two threads must not be in Bind at once.
 */
#include "engine/graphics/mesh.h"

#include <GLES3/gl3.h>

#include <cstddef>

#include "engine/core/log.h"

namespace engine {

void Mesh::Changed() {
  changed_ = true;
  ++version_;
  bounds_ = {};
  if (vertices.empty()) return;
  vec3 low = vertices[0].position, high = low;
  for (const auto& vertex : vertices) {
    low = glm::min(low, vertex.position);
    high = glm::max(high, vertex.position);
  }
  bounds_ = Bounds::Between(low, high);
}

void Mesh::AddQuad(vec3 a, vec3 b, vec3 c, vec3 d, vec2 uvLow, vec2 uvHigh, Color color, int list) {
  // The list is created on demand: list 2 on a mesh with one list makes it three, and list 1 stays
  // empty.
  if (static_cast<int>(triangles.size()) <= list) triangles.resize(list + 1);
  auto first = static_cast<std::uint32_t>(vertices.size());
  // Only a, b and c decide the normal, so d should lie in their plane.
  vec3 normal = Normalized(glm::cross(b - a, c - a));
  vertices.push_back({a, normal, uvLow, {}, color});
  vertices.push_back({b, normal, {uvLow.x, uvHigh.y}, {}, color});
  vertices.push_back({c, normal, uvHigh, {}, color});
  vertices.push_back({d, normal, {uvHigh.x, uvLow.y}, {}, color});
  // Both halves share the diagonal from a to c. If the mesh had 8 vertices before, the indices are
  // 8, 9, 10 and 8, 10, 11.
  for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles[list].push_back(first + corner);
}

namespace {
/// A vertex in GPU memory. It is packed, because a landscape has a million of them.
struct GpuVertex {
  vec3 position;
  vec2 uv;
  std::int8_t normal[3], part = 0;
  PackedColor color;
  std::int16_t uv2[2];

  GpuVertex(const Vertex& v)
      : position(v.position),
        uv(v.uv),
        normal{Pack<std::int8_t>(v.normal.x), Pack<std::int8_t>(v.normal.y),
               Pack<std::int8_t>(v.normal.z)},
        color(v.color),
        uv2{Pack<std::int16_t>(v.uv2.x), Pack<std::int16_t>(v.uv2.y)} {}

 private:
  /// Scales a value in -1..1 to the range of an integer type.
  template <class T>
  static T Pack(float value) {
    constexpr float Max = std::numeric_limits<T>::max();
    float scaled = glm::clamp(value * Max, -Max, Max);
    // The cast cuts towards zero, so half a unit is added away from zero first: 0.5 as a signed
    // byte is 63.5 and becomes 64, and -0.5 becomes -64.
    return static_cast<T>(scaled + std::copysign(0.5f, scaled));
  }
};
}  // namespace

// Index must be able to hold the highest vertex number: Bind uses 16 bits up to 65536 vertices,
// whose last index is 65535.
template <class Index>
void Mesh::UploadIndices(unsigned type) const {
  static std::vector<Index> indices;
  indices.clear();
  ranges_.clear();
  for (const auto& list : triangles) {
    std::size_t start = indices.size();
    bool valid = std::all_of(list.begin(), list.end(),
                             [&](std::uint32_t corner) { return corner < vertices.size(); });
    if (valid)
      indices.insert(indices.end(), list.begin(), list.end());
    else
      Log::Error("Mesh ", path, ": a triangle names a vertex that isn't there");
    // A rejected list still gets a range, with a count of 0, so that ranges_ and `triangles` keep
    // the same numbering. After 36 indices of 16 bits, the next list starts at byte 72.
    ranges_.push_back({start * sizeof(Index), static_cast<int>(indices.size() - start), type});
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(Index), indices.data(),
               GL_DYNAMIC_DRAW);
}

Mesh::Range Mesh::Bind(int list) const {
  bool isNew = arrays_.Make();
  glBindVertexArray(arrays_.Id());
  if (isNew) {
    buffer_.Make();
    indices_.Make();
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    // The vertex array remembers this binding, so later calls need only bind the array.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.Id());
    auto attribute = [](int location, int size, std::size_t offset, GLenum type) {
      glEnableVertexAttribArray(location);
      glVertexAttribPointer(location, size, type, type != GL_FLOAT, sizeof(GpuVertex),
                            reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, offsetof(GpuVertex, position), GL_FLOAT);
    attribute(1, 3, offsetof(GpuVertex, normal), GL_BYTE);
    attribute(2, 2, offsetof(GpuVertex, uv), GL_FLOAT);
    attribute(3, 4, offsetof(GpuVertex, color), GL_UNSIGNED_BYTE);
    attribute(4, 2, offsetof(GpuVertex, uv2), GL_SHORT);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 1, GL_BYTE, sizeof(GpuVertex),
                           reinterpret_cast<const void*>(offsetof(GpuVertex, part)));
  }
  if (isNew || changed_) {
    static std::vector<GpuVertex> packed;
    packed.assign(vertices.begin(), vertices.end());
    // Vertices before partEnds[0] keep part 0. With ends 24 and 40, vertices 24 to 39 get part 1.
    for (std::size_t part = 1; part < partEnds.size(); ++part)
      for (auto i = partEnds[part - 1]; i < partEnds[part]; ++i)
        packed[i].part = static_cast<std::int8_t>(part);
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    glBufferData(GL_ARRAY_BUFFER, packed.size() * sizeof(GpuVertex), packed.data(),
                 GL_DYNAMIC_DRAW);
    // 16-bit indices are enough for most meshes.
    if (vertices.size() <= 65536)
      UploadIndices<std::uint16_t>(GL_UNSIGNED_SHORT);
    else
      UploadIndices<std::uint32_t>(GL_UNSIGNED_INT);
    changed_ = false;
  }
  // A list that the mesh doesn't have gives an empty range.
  return list < static_cast<int>(ranges_.size()) ? ranges_[list] : Range{};
}

}  // namespace engine
