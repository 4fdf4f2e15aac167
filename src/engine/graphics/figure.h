// A creature, a person or a machine: many models that are drawn in one call.
//
//   <object name="sheep"> <Figure/>
//     <object name="mainBody"> <Model mesh="sheep/body"/> </object>
//     <object name="leftLeg"> <Model mesh="sheep/leg"/> </object>
//   </object>
//
// Each model can still be placed, animated, hidden or destroyed like any other. When a camera sees
// one of them, the figure draws all models below it that share a material as one skinned mesh, so
// there is one draw call for each material. The mesh is rebuilt when the set of models changes, and
// figures with the same models share it. Transparent models are drawn one by one, from far to near.
// A figure within another, such as a rider, is drawn separately.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

/// Returns the version of the mesh to draw at this distance from the eye: a simpler one if the
/// details that it lacks would be too small to be seen.
const std::shared_ptr<Mesh>& VersionAt(float distance, const std::shared_ptr<Mesh>& mesh,
                                       const DrawList& list);

class Figure : public Component {
 public:
  bool visible = true;  // false hides all models of the figure
  DESCRIBE(Figure, Component, visible)

  /// Adds all visible models of the figure to `list`, combined by material. Each model that a
  /// camera sees calls this; only the first call for a rendered view has an effect.
  void Draw(DrawList& list);

 private:
  std::vector<std::shared_ptr<const struct FigureMesh>>
      meshes_[2];     // the figure's last used combined meshes, for near and far views
  int drawnIn_ = -1;  // the number of the DrawList that the figure was last added to
};

}  // namespace engine
