// Interpolation for rendering. Physics runs 50 steps a second and frames are drawn more often, so
// an object that moves in steps is drawn between its last two positions, together with its
// children. Only the engine includes this header.
//
// During a physics step every object is at its simulated position, and physics queries always use
// simulated positions.
#pragma once

#include <unordered_map>

#include "engine/core/object.h"

namespace engine {

class BetweenSteps {
 public:
  static BetweenSteps& The();

  /// Moves an object to a pose in world space. In a physics step the move is interpolated for
  /// drawing, whereas SetPosition teleports.
  void Move(Object& object, vec3 position, quat rotation);

  /// Puts an object and its ancestors back at their simulated positions, until ShowAgain is called.
  void TakeBack(const Object& object);
  void ShowAgain();

  void BeginStep();
  void Show();
  void Reset() { ways_.clear(); }

 private:
  struct Place {  // a pose relative to the parent
    explicit Place(const Object& object)
        : position(object.LocalPosition()), rotation(object.LocalRotation()) {}
    bool operator==(const Place&) const = default;
    vec3 position;
    quat rotation;
  };
  struct Way {
    explicit Way(Object& object) : object(object), from(object), to(from), shown(from) {}
    Ref<Object> object;
    Place from, to, shown;
    bool moved = true;  // whether the object moved in the last physics step
    bool takenBack = false;
  };
  void Note(Way& way) const;
  static void Put(const Way& way, const Place& place);
  static void Show(Way& way);

  std::unordered_map<const Object*, Way> ways_;
  std::vector<Way*> takenBack_;
  bool inStep_ = false;  // outside of a step, objects are at their interpolated positions
};

}  // namespace engine
