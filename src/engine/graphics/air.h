// Air and light of what cameras see. Whatever has a say in them owns a value of its own here or in
// the camera: nobody saves and puts back what belongs to another one.
#pragma once

#include "engine/core/object.h"

namespace engine {

class Material;

/// The air of the scene it stands in, for as long as it runs:
///
///   <object name="Sun"> <Light kind="Sun"/> <Air fog="true"/> </object>
///
/// Of several, the one with the highest order holds; so a cut-scene or a special night has its own
/// and the day's is there again afterwards. Beside a Camera it is the air of that camera alone.
class Air : public Component {
 public:
  int order = 0;
  Color ambient{0.62f, 0.66f, 0.74f, 1};
  /// What is far away melts into the sky behind it, in the last third of what the camera sees
  /// along the ground.
  bool fog = false;
  Color fogColor{0.53f, 0.8f, 0.98f, 1};  // of the sky at the horizon
  std::shared_ptr<Material> sky;
  DESCRIBE(Air, Component, order, ambient, fog, fogColor, sky)
};

/// <Light kind="Sun" color="#FFF4D6" intensity="1"/>: one sun, and any number of point lights, of
/// which the nearest are seen.
class Light : public Component {
 public:
  enum class Kind { Sun, Point } kind = Kind::Point;
  Color color;
  float intensity = 1;
  float range = 8;
  DESCRIBE(Light, Component, kind, color, intensity, range)
};
DESCRIBE_ENUM_IN(Light, Kind, Sun, Point)

/// What is below its object is a small world of its own, wherever it is: only cameras in there see
/// it, and they see nothing else. Air and lights stay inside, too. The interface shows
/// things in one (canvas/preview.h).
class Diorama : public Component {
 public:
  DESCRIBE(Diorama, Component)
};

}  // namespace engine
