// Physics steps come 50 times a second, pictures more often. So what moves in steps is shown on its
// way between its last two places, with all that hangs on it. The game does not include this.
//
// Inside a physics step every object is at its true place, and questions to the world are always
// answered about true places.
#pragma once

#include <unordered_map>

#include "engine/core/object.h"

namespace engine {

class BetweenSteps {
 public:
  static BetweenSteps& The();

  /// Moves an object as bodies move: softly, where SetPosition would let it jump.
  void Move(Object& object, vec3 position, quat rotation);

  /// Puts an object, and what it hangs on, back to where it truly is, until ShowAgain.
  void TakeBack(const Object& object);
  void ShowAgain();

  void BeginStep();
  void Show();
  void Reset() { ways_.clear(); }

 private:
  struct Place {  // below the parent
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
    bool moved = true;  // in the last step
    bool takenBack = false;
  };
  void Note(Way& way) const;
  static void Put(const Way& way, const Place& place);
  static void Show(Way& way);

  std::unordered_map<const Object*, Way> ways_;
  std::vector<Way*> takenBack_;
  bool inStep_ = false;  // else objects are where they are seen
};

}  // namespace engine
