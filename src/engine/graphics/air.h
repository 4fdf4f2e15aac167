// Fog, sky, ambient light and light sources. Code that wants another look adds its own Air or
// camera setting; it never overwrites and restores those of others.
#pragma once

#include "engine/core/object.h"

namespace engine {

class Material;

/// The fog, sky and ambient light of a scene, while this component is running:
///
///   <object name="Sun"> <Light kind="Sun"/> <Air fog="true"/> </object>
///
/// Of several, the one with the highest order applies, so a cut-scene can bring its own for a
/// while. On the object of a Camera it applies to that camera alone.
class Air : public Component {
 public:
  int order = 0;
  Color ambient{0.62f, 0.66f, 0.74f, 1};
  /// If true, distant things fade into the sky over the last third of the camera's range.
  bool fog = false;
  Color fogColor{0.53f, 0.8f, 0.98f, 1};  // the sky's colour at the horizon
  std::shared_ptr<Material> sky;
  DESCRIBE(Air, Component, order, ambient, fog, fogColor, sky)
};

/// A directional or point light: <Light kind="Sun" color="#FFF4D6" intensity="1"/>. Only one sun is
/// used. Of the point lights that reach a mesh, the few nearest to the camera light it.
class Light : public Component {
 public:
  enum class Kind { Sun, Point } kind = Kind::Point;
  Color color;
  float intensity = 1;
  float range = 8;
  DESCRIBE(Light, Component, kind, color, intensity, range)
};
DESCRIBE_ENUM_IN(Light, Kind, Sun, Point)

/// Isolates the objects below it: only cameras among them see them, and those cameras see nothing
/// else. Air and lights don't cross the boundary either. canvas/preview.h uses one.
class Diorama : public Component {
 public:
  DESCRIBE(Diorama, Component)
};

}  // namespace engine
