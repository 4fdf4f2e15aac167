// Lines and trails: flat bands that always face the camera.
#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

/// A band along some points: <LineRenderer points="0 0 0, 0 0 5" startWidth="0.05"/>
class LineRenderer : public Renderer {
 public:
  std::vector<vec3> points;
  bool local = false;  // true: the points are in the object's space; false: in world space
  float startWidth = 0.1f, endWidth = 0.1f;
  Color startColor, endColor;
  DESCRIBE(LineRenderer, Renderer, points, local, startWidth, endWidth, startColor, endColor)

  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  Mesh mesh_;
};

/// A fading band along the path that the object has moved. Its start is at the object.
class TrailRenderer : public Renderer {
 public:
  bool emitting = true;  // false: no points are added, and the old ones still fade
  float time = 0.5f;     // the seconds that a point of the trail lasts
  /// World units that the object must move before the trail gets a new point.
  float minDistance = 0.05f;
  float startWidth = 0.1f, endWidth = 0;
  Color startColor, endColor{1, 1, 1, 0};
  DESCRIBE(TrailRenderer, Renderer, emitting, time, minDistance, startWidth, endWidth, startColor,
           endColor)

  /// Removes all points, for instance after a teleport.
  void Clear() { points_.clear(); }

  Bounds WorldBounds() const override;
  void Draw(const Camera& camera, DrawList& list) override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  struct TrailPoint {
    vec3 position;
    double time;  // the game time, in seconds, at which the object was there
  };
  std::vector<TrailPoint> points_;  // the oldest first
  bool wasEmitting_ = false;
  Mesh mesh_;
};

}  // namespace engine
