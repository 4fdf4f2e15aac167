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
// A clip is laid out like a template. An <object> is the descendant with that name; one without a
// name is the animated object itself. An attribute animates the position, rotation, scale or active
// flag, and a nested element animates the fields of a component. A value is a list of keyframes,
// "time value, time value", which are interpolated smoothly. Keyframes without times are spread
// evenly over the clip, and a looping clip returns to the first one by itself. "rotation.x" or
// "color.a" animates a single number and accepts tangents like any Curve. One number given for a
// vector, as in "scale", is used for all its components.
//
// Positions and rotations are added to the object's rest pose and scales multiply it, so a clip
// fits every figure whose parts have these names. Component fields are set to exactly the values
// written. To move a widget that a layout places, animate the fields that the layout reads.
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
  /// Parses a clip from XML text; null if the text is no XML. `name` stands for the file in error
  /// messages.
  static std::shared_ptr<Clip> FromText(std::string_view text, const std::string& name);
  static std::shared_ptr<Clip> Read(const pugi::xml_node& node, ReadContext& from);

  /// The property that a track animates.
  struct Property {
    enum Kind { Position, Rotation, Scale, Active, Component } kind = Position;
    const Type* component = nullptr;
    const Field* field = nullptr;
    int numbers = 0;
    bool operator==(const Property&) const = default;
  };
  struct Track {
    /// The path from the animated object to the descendant that this track animates; empty for the
    /// animated object itself.
    std::string object;
    Property property;
    /// One curve for each number of the property, such as x, y and z; an empty curve leaves its
    /// number unchanged.
    std::array<Curve, 4> curves;
  };
  struct Event {
    float at = 0;  // seconds from the start of the clip
    /// The component operation to call on the animated object, and its argument.
    std::string call, argument;
    DESCRIBE(Event, void, at, call, argument)
    REQUIRED(call)
  };

  float length = 0;  // the clip's duration in seconds
  bool loop = false;
  std::vector<Track> tracks;
  std::vector<Event> events;  // the clip's events, sorted by time
  DESCRIBE(Clip, void, length, loop)
};

}  // namespace engine
