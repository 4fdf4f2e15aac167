// Animation clips: motion, written by hand as keyframes.
//
//   <clip length="0.8" loop="true">
//     <object name="armLeft" rotation.x="35, -35"/>
//     <object name="armRight" rotation.x="-35, 35"/>
//     <object name="lamp" active="0 true, 0.6 false">
//       <Light intensity="0 1, 0.1 3, 0.8 1"/>
//     </object>
//     <event at="0.4" call="Step" argument="left"/>
//   </clip>
//
// It reads like a template: an <object> is the descendant of that name, the one without a name is
// the animated object itself; an attribute is its position, rotation, scale or active, an element
// inside is a component with its fields. In place of one value stand keys, "time value, time
// value", smooth in between; keys without times are spread evenly over the clip, and a clip that
// loops comes back to the first by itself. "rotation.x" or "color.a" moves one number alone, and
// takes slopes as every Curve does; one number for a whole vector ("scale") stands for all of it.
//
// Positions and rotations are added to the way the object stands without animation, and scales
// multiply it: a clip fits all figures whose parts have these names. Fields of components get just
// the values that are written. What a layout places is moved by the fields that it goes by.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/core/object.h"
#include "engine/core/resources.h"

namespace engine {

class Clip : public Resource {
 public:
  static constexpr std::string_view Extensions = ".clip";
  static std::shared_ptr<Clip> FromFile(const std::string& file);
  /// `name` stands for the file in messages.
  static std::shared_ptr<Clip> FromText(std::string_view text, const std::string& name);
  static std::shared_ptr<Clip> Read(const pugi::xml_node& node, ReadContext& from);

  /// What a track moves.
  struct Property {
    enum Kind { Position, Rotation, Scale, Active, Component } kind = Position;
    const Type* component = nullptr;
    const Field* field = nullptr;
    int numbers = 0;
    bool operator==(const Property&) const = default;
  };
  struct Track {
    std::string object;  // path below the animated object; empty for itself
    Property property;
    std::array<Curve, 4> curves;  // one for each number; an empty one leaves that number alone
  };
  struct Event {
    float at = 0;                // seconds
    std::string call, argument;  // an operation of a component of the animated object
    DESCRIBE(Event, void, at, call, argument)
    REQUIRED(call)
  };

  float length = 0;  // seconds
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<Event> events;  // in the order of their times
  DESCRIBE(Clip, void, length, loop)
};

}  // namespace engine
