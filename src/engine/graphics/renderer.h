// Whatever a camera can see.
#pragma once

#include <memory>
#include <vector>

#include "engine/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {

class Camera;

/// What one camera is about to draw. Renderers add to it; the engine sorts and draws it.
class DrawList {
 public:
  /// A list of a mesh's triangles. Mesh and material must live until the camera has drawn.
  void Add(const Mesh& mesh, int triangleList, const Material& material, const mat4& matrix);
  struct Entry {
    const Mesh* mesh;
    int list;
    const Material* material;
    mat4 matrix;
    Bounds bounds;  // in the world
    float distance;
    // Where each of the mesh's parts is (see figure.h), among `places`; most have none.
    int firstPlace = 0, places = 0;
  };
  std::vector<Entry> entries;
  std::vector<glm::mat3x4> places;  // transposed: three columns are the rows of a matrix
  vec3 eye{0};
  LayerMask layers = ~LayerMask(0);
  float far = INFINITY;  // from this distance on fine details of meshes can't be told apart
  int number = 0;        // another one for each picture
};

/// Base of models, sprites, particles, lines and trails.
class Renderer : public Component {
 public:
  /// Shared with every renderer that uses the same material, one for each triangle list.
  std::vector<std::shared_ptr<Material>> materials;
  bool visible = true;
  DESCRIBE(Renderer, Component, materials, visible)

  /// This renderer's own copy of a material; made at the first call.
  Material& OwnMaterial(int index = 0);

  /// In the world. Bounds of the size zero are never drawn.
  virtual Bounds WorldBounds() const = 0;
  virtual void Draw(const Camera& camera, DrawList& list) = 0;
  /// Some camera drew it in the last frame.
  bool Seen() const { return seen_; }

  /// Call it from your own OnDisabled.
  void OnDisabled() override;

 private:
  friend struct CameraDrawing;
  std::vector<const Material*> own_;
  bool seen_ = false, seenNow_ = false;
};

/// Draws a mesh: <Model mesh="models/chest" materials="blocks/wood"/>
class Model : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;
  DESCRIBE(Model, Renderer, mesh)

  /// What a list of the mesh's triangles is drawn with.
  const Material& MaterialOf(int triangleList) const;
  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
};

}  // namespace engine
