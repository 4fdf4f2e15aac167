#include "engine/graphics/mesh.h"

#include <GLES3/gl3.h>

#include <cstddef>

#include "engine/core/log.h"

namespace engine {

void Mesh::Changed() {
  changed_ = true;
  bounds_ = {};
  if (vertices.empty()) return;
  vec3 low = vertices[0].position, high = low;
  for (const auto& vertex : vertices) {
    low = glm::min(low, vertex.position);
    high = glm::max(high, vertex.position);
  }
  bounds_ = Bounds::Between(low, high);
}

void Mesh::RecalculateNormals() {
  for (auto& vertex : vertices) vertex.normal = vec3(0);
  for (const auto& list : triangles)
    for (std::size_t i = 0; i + 2 < list.size(); i += 3) {
      Vertex &a = vertices[list[i]], &b = vertices[list[i + 1]], &c = vertices[list[i + 2]];
      vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
      for (Vertex* corner : {&a, &b, &c}) corner->normal += normal;
    }
  for (auto& vertex : vertices) vertex.normal = Normalized(vertex.normal);
  changed_ = true;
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

Mesh::Range Mesh::Bind(int list) const {
  bool isNew = arrays_.Make();
  glBindVertexArray(arrays_.Id());
  if (isNew) {
    buffer_.Make();
    indices_.Make();
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.Id());
    auto attribute = [](int place, int size, std::size_t offset, GLenum type = GL_FLOAT) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, size, type, type != GL_FLOAT, sizeof(Vertex),
                            reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, offsetof(Vertex, position));
    attribute(1, 3, offsetof(Vertex, normal));
    attribute(2, 2, offsetof(Vertex, uv));
    attribute(3, 4, offsetof(Vertex, color), GL_UNSIGNED_BYTE);
    attribute(4, 2, offsetof(Vertex, uv2));
  }
  if (isNew || changed_) {
    glBindBuffer(GL_ARRAY_BUFFER, buffer_.Id());
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(Vertex), vertices.data(),
                 GL_DYNAMIC_DRAW);
    ranges_.clear();
    std::size_t total = 0;
    for (const auto& one : triangles) total += one.size();
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, total * sizeof(std::uint32_t), nullptr, GL_DYNAMIC_DRAW);
    int start = 0;
    for (const auto& one : triangles) {
      bool good = std::all_of(one.begin(), one.end(),
                              [&](std::uint32_t corner) { return corner < vertices.size(); });
      if (!good) Log::Error("Mesh ", path, ": a triangle names a vertex that isn't there");
      int count = good ? static_cast<int>(one.size()) : 0;
      glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, start * sizeof(std::uint32_t),
                      count * sizeof(std::uint32_t), one.data());
      ranges_.push_back({start, count});
      start += count;
    }
    changed_ = false;
  }
  return list < static_cast<int>(ranges_.size()) ? ranges_[list] : Range{0, 0};
}

}  // namespace engine
