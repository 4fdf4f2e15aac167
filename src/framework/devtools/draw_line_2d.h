#pragma once

#include "engine/graphics/camera.h"

/// Draws lines over the picture of the camera beside it, to show what cannot be seen: the forces on
/// a vehicle, the way of a mob.
class DrawLine2D : public engine::Component {
 public:
  struct Line {
    engine::vec2 start, end;  // 0..1 of the picture, from its lower left corner
    engine::Color color;
  };
  std::vector<Line> lines;
  DESCRIBE(DrawLine2D, engine::Component)
  void OnCreated() override;

 private:
  void Draw(const engine::Camera& camera) const;
};
