// A creature, a person or a machine: many models that are drawn in one call.
//
//   <object name="sheep"> <Figure/>
//     <object name="mainBody"> <Model mesh="sheep/body"/> </object>
//     <object name="leftLeg"> <Model mesh="sheep/leg"/> </object>
//   </object>
//
// The models stay what they are: each is placed, animated, dressed, hidden, lit up, taken away or
// destroyed as any other. As soon as a camera sees one of them, the figure draws all that hang
// below it and look alike, as one mesh whose parts are moved by the card. The mesh is put together
// when another set of models is found there than in the last picture, and figures of the same
// models share it. So there are as many calls as there are materials. What one can see through is
// drawn model by model, from far to near. A figure within another, such as a rider, is drawn apart.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

class Figure : public Component {
 public:
  DESCRIBE(Figure, Component)

  /// Called by each of its models that a camera sees; the first call adds them all.
  void Draw(DrawList& list);

 private:
  std::vector<std::shared_ptr<const struct FigureMesh>>
      meshes_[2];  // of the last pictures near and far away
  int drawnIn_ = -1;
};

}  // namespace engine
