// Shows what is invisible: areas, aims, ways. Others call it debug drawing or gizmos.
//
//   const Sketch ways("ways");                                // a global in your .cpp
//
//   ways.Line(eye, food);                                     // until the next picture
//   ways.Path(way, {.color = Green, .seconds = 2, .label = "to the food"});
//
// A sketch is not drawn, and its calls cost a look at a flag, until somebody wants to see it: with
// `sketch ways` in a walkthrough, or in the developers' panel.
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
  /// Of the game's time. At 0 it is seen until the next frame, or until the next physics step if
  /// that is where it was drawn.
  float seconds = 0;
  std::string_view label = {};
};

class Sketch {
 public:
  /// `draw` is called for each picture while the sketch is on, with the place of the eye.
  using Live = std::function<void(const Sketch& sketch, vec3 eye)>;
  explicit Sketch(std::string name, Live draw = {});
  Sketch(const Sketch&) = delete;

  /// For what would cost something to find out.
  bool On() const { return on_; }

  void Line(vec3 from, vec3 to, const SketchLook& look = {}) const {
    if (on_) Draw({from, to}, look);
  }
  void Path(std::span<const vec3> points, const SketchLook& look = {}) const {
    if (on_) Draw(points, look);
  }
  void Box(vec3 center, vec3 size, quat rotation = NoTurn, const SketchLook& look = {}) const;
  void Sphere(vec3 center, float radius, const SketchLook& look = {}) const;
  /// All around the line between two points.
  void Capsule(vec3 a, vec3 b, float radius, const SketchLook& look = {}) const;

  /// Draws the sketches of this name, or no more. False if there is none.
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
