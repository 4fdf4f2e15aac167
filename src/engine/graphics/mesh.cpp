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
  if (static_cast<int>(triangles.size()) <= list) triangles.resize(list + 1);
  auto first = static_cast<std::uint32_t>(vertices.size());
  vec3 normal = Normalized(glm::cross(b - a, c - a));
  vertices.push_back({a, normal, uvLow, {}, color});
  vertices.push_back({b, normal, {uvLow.x, uvHigh.y}, {}, color});
  vertices.push_back({c, normal, uvHigh, {}, color});
  vertices.push_back({d, normal, {uvHigh.x, uvLow.y}, {}, color});
  for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles[list].push_back(first + corner);
}

namespace {
/// A vertex as the card keeps it: as small as can be, since a landscape has a million of them.
struct CardVertex {
  vec3 position;
  vec2 uv;
  std::int8_t normal[3], part = 0;
  PackedColor color;
  std::int16_t uv2[2];

  CardVertex(const Vertex& v)
      : position(v.position),
        uv(v.uv),
        normal{Pack<std::int8_t>(v.normal.x), Pack<std::int8_t>(v.normal.y),
               Pack<std::int8_t>(v.normal.z)},
        color(v.color),
        uv2{Pack<std::int16_t>(v.uv2.x), Pack<std::int16_t>(v.uv2.y)} {}

 private:
  /// From -1..1.
  template <class T>
  static T Pack(float part) {
    constexpr float Most = std::numeric_limits<T>::max();
    float scaled = glm::clamp(part * Most, -Most, Most);
    return static_cast<T>(scaled + std::copysign(0.5f, scaled));
  }
};
}  // namespace

template <class Number>
void Mesh::UploadCorners(unsigned type) const {
  static std::vector<Number> corners;
  corners.clear();
  ranges_.clear();
  for (const auto& one : triangles) {
    std::size_t start = corners.size();
    bool good = std::all_of(one.begin(), one.end(),
                            [&](std::uint32_t corner) { return corner < vertices.size(); });
    if (good)
      corners.insert(corners.end(), one.begin(), one.end());
    else
      Log::Error("Mesh ", path, ": a triangle names a vertex that isn't there");
    ranges_.push_back({start * sizeof(Number), static_cast<int>(corners.size() - start), type});
  }
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, corners.size() * sizeof(Number), corners.data(),
               GL_DYNAMIC_DRAW);
}

Mesh::Range Mesh::Bind(int list) const {
  bool isNew = arrays_.Make();
  glBindVertexArray(arrays_.Id());
  if (isNew) {
    buffer_.Make();
    indices_.Make();
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.Id());
    auto attribute = [](int place, int size, std::size_t offset, GLenum type) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, size, type, type != GL_FLOAT, sizeof(CardVertex),
                            reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, offsetof(CardVertex, position), GL_FLOAT);
    attribute(1, 3, offsetof(CardVertex, normal), GL_BYTE);
    attribute(2, 2, offsetof(CardVertex, uv), GL_FLOAT);
    attribute(3, 4, offsetof(CardVertex, color), GL_UNSIGNED_BYTE);
    attribute(4, 2, offsetof(CardVertex, uv2), GL_SHORT);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 1, GL_BYTE, sizeof(CardVertex),
                           reinterpret_cast<const void*>(offsetof(CardVertex, part)));
  }
  if (isNew || changed_) {
    static std::vector<CardVertex> packed;
    packed.assign(vertices.begin(), vertices.end());
    for (std::size_t part = 1; part < partEnds.size(); ++part)
      for (auto i = partEnds[part - 1]; i < partEnds[part]; ++i)
        packed[i].part = static_cast<std::int8_t>(part);
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    glBufferData(GL_ARRAY_BUFFER, packed.size() * sizeof(CardVertex), packed.data(),
                 GL_DYNAMIC_DRAW);
    // Two bytes for each corner's number are enough for nearly all.
    if (vertices.size() <= 65536)
      UploadCorners<std::uint16_t>(GL_UNSIGNED_SHORT);
    else
      UploadCorners<std::uint32_t>(GL_UNSIGNED_INT);
    changed_ = false;
  }
  return list < static_cast<int>(ranges_.size()) ? ranges_[list] : Range{};
}

}  // namespace engine
