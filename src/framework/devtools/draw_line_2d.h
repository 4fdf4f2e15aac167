#pragma once

#include "engine/graphics/camera.h"

/// Draws debug lines over the picture of its object's camera, such as forces or a mob's path.
class DrawLine2D : public engine::Component {
 public:
  struct Line {
    engine::vec2 start, end;  // the line's ends, 0..1 from the lower left of the camera's view
    engine::Color color;
  };
  std::vector<Line> lines;
  DESCRIBE(DrawLine2D, engine::Component)
  void OnCreated() override;

 private:
  void Draw(const engine::Camera& camera) const;
};
