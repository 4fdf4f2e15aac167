// Triangle meshes.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/gpu_object.h"

namespace engine {

class Material;

/// A colour in four bytes. Its channels are clamped to 0..1.
struct PackedColor {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  PackedColor() = default;
  PackedColor(const Color& color)
      : r(Pack(color.r)), g(Pack(color.g)), b(Pack(color.b)), a(Pack(color.a)) {}
  operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  bool operator==(const PackedColor&) const = default;

 private:
  static std::uint8_t Pack(float channel) {
    return static_cast<std::uint8_t>(glm::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
  }
};

struct Vertex {
  vec3 position{0};
  vec3 normal{0, 1, 0};
  vec2 uv{0};
  vec2 uv2{0};
  PackedColor color;
};

/// Vertices shared by one or more lists of triangles, one list for each material.
/// A triangle is visible from the side that (b - a) x (c - a) points to.
class Mesh : public Resource {
 public:
  /// Meshes are loaded from text files that list boxes and balls (see model.h).
  static constexpr std::string_view Extensions = ".model";
  static std::shared_ptr<Mesh> FromFile(const std::string& file);

  std::vector<Vertex> vertices;
  std::vector<std::vector<std::uint32_t>> triangles{1};
  /// The material for a Model that names none of its own.
  std::shared_ptr<Material> material;
  /// A simpler version of this mesh with fewer curves, which a Figure draws from a distance; may be
  /// null.
  std::shared_ptr<Mesh> far;
  /// The size of the details that the simplest version lacks, in world units.
  static constexpr float FineDetail = 0.1f;
  /// For a combined mesh (figure.h): the index of the vertex at which each part ends.
  std::vector<std::uint32_t> partEnds;
  /// Recomputes the bounds, and has the GPU's copy refreshed at its next use. Call it after
  /// changing vertices or triangles.
  void Changed();

  const Bounds& GetBounds() const { return bounds_; }
  /// A counter of the mesh's changes; it grows with each call of Changed.
  int Version() const { return version_; }

  /// Adds a quad to a triangle list. It is visible from the side that (b - a) x (c - a) points to.
  void AddQuad(vec3 a, vec3 b, vec3 c, vec3 d, vec2 uvLow, vec2 uvHigh, Color color = {},
               int list = 0);

  /// A triangle list's range in the GPU's index buffer.
  struct Range {
    std::size_t start;  // the offset into the index buffer, in bytes
    int count;          // the number of indices
    unsigned type;      // the GL type of the indices
  };
  /// Uploads the mesh if it has changed, binds it, and returns the index range of one triangle
  /// list. Only rendering code calls this.
  Range Bind(int triangleList) const;

 private:
  template <class Index>
  void UploadIndices(unsigned type) const;

  Bounds bounds_;
  int version_ = 0;
  mutable GpuObject arrays_{GpuObject::Arrays}, buffer_{GpuObject::Buffer},
      indices_{GpuObject::Buffer};
  mutable std::vector<Range> ranges_;
  mutable bool changed_ = true;
};

}  // namespace engine
