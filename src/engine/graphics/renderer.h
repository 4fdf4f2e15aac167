// Renderers: the components that cameras draw.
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
  /// Queues one triangle list of a mesh. Mesh and material must live until the camera has drawn.
  void Add(const Mesh& mesh, int triangleList, const Material& material, const mat4& matrix);
  struct Entry {
    const Mesh* mesh;
    int list;
    const Material* material;
    mat4 matrix;
    Bounds bounds;  // the mesh's bounding box in world space
    float distance;
    // For a combined mesh (figure.h): the range of its parts' matrices in DrawList::partMatrices.
    int firstPartMatrix = 0, partCount = 0;
  };
  std::vector<Entry> entries;
  /// The transposed matrices of the parts of all queued combined meshes.
  std::vector<glm::mat3x4> partMatrices;
  vec3 eye{0};
  LayerMask layers = ~LayerMask(0);
  /// The camera distance beyond which animated models (figure.h) use their lowest level of detail.
  float far = INFINITY;
  int number = 0;  // a serial number that is new each time a camera renders
};

/// Base of models, sprites, particles, lines and trails.
class Renderer : public Component {
 public:
  /// One material for each triangle list. Other renderers may share them; see OwnMaterial.
  std::vector<std::shared_ptr<Material>> materials;
  bool visible = true;
  DESCRIBE(Renderer, Component, materials, visible)

  /// This renderer's own copy of a material; made at the first call.
  Material& OwnMaterial(int index = 0);

  /// The bounding box in world space. A renderer with empty bounds is never drawn.
  virtual Bounds WorldBounds() const = 0;
  virtual void Draw(const Camera& camera, DrawList& list) = 0;
  /// True if some camera drew this renderer in the last frame.
  bool InView() const { return inView_; }

  /// Calls OnInvisible on the object if it was in view. A subclass that overrides
  /// this must call it.
  void OnDisabled() override;

 private:
  friend struct CameraDrawing;
  std::vector<const Material*> own_;
  bool inView_ = false, inViewNow_ = false;  // whether it was in view in the last frame, and is now
};

/// Draws a mesh: <Model mesh="models/chest" materials="blocks/wood"/>
class Model : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;
  DESCRIBE(Model, Renderer, mesh)

  /// The material that a triangle list of the mesh is drawn with.
  const Material& MaterialOf(int triangleList) const;
  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
};

}  // namespace engine
