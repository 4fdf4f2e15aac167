// Debug drawing (gizmos) for invisible things such as areas, aim lines and paths.
//
//   const Sketch paths("paths");                              // a global in your .cpp
//
//   paths.Line(eye, food);                                    // until the next frame
//   paths.Path(points, {.color = Green, .seconds = 2, .label = "to the food"});
//
// A sketch is off by default, and then each call only checks a flag. Turn it on with `sketch paths`
// in a walkthrough, or in the developers' panel.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

struct SketchLook {
  Color color{1, 0.8f, 0.1f, 1};
  /// How long the drawing stays, in seconds of game time. With 0 it stays until the next frame, or
  /// until the next physics step if it was drawn in one.
  float seconds = 0;
  std::string_view label = {};
};

class Sketch {
 public:
  /// A callback that draws a sketch. While the sketch is on, it is called in each rendered frame
  /// with the camera's position.
  using Live = std::function<void(const Sketch& sketch, vec3 eye)>;
  explicit Sketch(std::string name, Live draw = {});
  Sketch(const Sketch&) = delete;

  /// True while this debug drawing is turned on. Check it before computing something expensive just
  /// to draw it.
  bool On() const { return on_; }

  void Line(vec3 from, vec3 to, const SketchLook& look = {}) const {
    if (on_) Draw({from, to}, look);
  }
  void Path(std::span<const vec3> points, const SketchLook& look = {}) const {
    if (on_) Draw(points, look);
  }
  void Box(vec3 center, vec3 size, quat rotation = NoTurn, const SketchLook& look = {}) const;
  void Sphere(vec3 center, float radius, const SketchLook& look = {}) const;
  /// Draws a capsule around the line segment from `a` to `b`.
  void Capsule(vec3 a, vec3 b, float radius, const SketchLook& look = {}) const;

  /// Turns the sketches with this name on or off. Returns false if there is none.
  static bool Show(std::string_view name, bool on = true);
  static bool Shown(std::string_view name);
  static std::vector<std::string> Names();

 private:
  friend struct Sketches;
  void Draw(std::span<const vec3> points, const SketchLook& look) const;
  void Draw(std::initializer_list<vec3> points, const SketchLook& look) const {
    Draw(std::span(points.begin(), points.size()), look);
  }
  void Arc(vec3 center, vec3 from, vec3 over, float degrees, const SketchLook& look) const;

  std::string name_;
  Live draw_;
  mutable bool on_ = false;
};

}  // namespace engine
