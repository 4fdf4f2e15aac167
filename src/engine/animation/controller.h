// Controllers are state machines: the states an animated object can be in, and when it goes from
// one to another.
//
//   <controller>
//     <bool name="walking"/>
//     <trigger name="wave"/>
//     <float name="pace" value="1"/>
//
//     <any>
//       <to state="Wave" when="wave" fade="0.1"/>
//     </any>
//     <state name="Idle" clip="figures/two-legs/idle">
//       <to state="Walk" when="walking" fade="0.2"/>
//     </state>
//     <state name="Walk" clip="figures/two-legs/walk" speedBy="pace">
//       <to state="Idle" when="not walking" fade="0.2"/>
//     </state>
//     <state name="Wave" clip="figures/two-legs/wave">
//       <to state="Idle" after="1" fade="0.2"/>
//       <SoundOnEnter sound="cheer"/>
//     </state>
//   </controller>
//
// The first state is where it begins. Parameters are set from outside, through an Animator. A way
// to another state is open `when` all its conditions hold: "wave", "not walking", "pace above 2",
// "pace below 2", "lives is 3", with commas between them; and `after` so many passes of the clip
// (0.5: the middle; at a clip that loops, the middle of any pass). One without conditions is open
// at the clip's end. The ways of <any> lead out of every state, and come first; into the state
// that is there already only by a trigger. Other elements in a state are its behaviours. A short
// clip can stand inside its state in place of a file: <clip length="0.3">...</clip>.
//
// A controller can be like another one, and only write what differs:
//
//   <controller like="figures/four-legs/motion"> <state name="Idle" clip="cat/idle"/> </controller>
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"

namespace engine {

class Animator;

/// Something that happens while a state lasts. Derived classes are described and registered as
/// components are, and named inside a controller's <state>. Each animator has its own. Their time
/// is counted in passes of the clip: 0.5 is its middle, 1.5 the middle of the second pass.
class StateBehaviour : public Component {
 public:
  DESCRIBE(StateBehaviour, Component)
  virtual void OnEnter(Animator&, float /*normalizedTime*/) {}
  virtual void OnUpdate(Animator&, float /*normalizedTime*/) {}  // every frame after that
  virtual void OnExit(Animator&, float /*normalizedTime*/) {}
};

class Controller : public Resource {
 public:
  static constexpr std::string_view Extensions = ".controller";
  static std::shared_ptr<Controller> FromFile(const std::string& file);
  /// `name` stands for the file in messages.
  static std::shared_ptr<Controller> FromText(std::string_view text, const std::string& name);
  ~Controller() override;

  struct Parameter {
    enum Kind { Trigger, Bool, Float, Int } kind;
    std::string name;
    float value;  // at the beginning; 1 is true
  };
  struct Condition {
    enum Test { Is, IsNot, Above, Below } test;
    int parameter;
    float value;
  };
  struct State;
  struct Way {
    const State* to;
    std::vector<Condition> when;
    float after;  // passes of the clip
    float fade;   // seconds
  };
  struct State {
    std::string name;
    std::shared_ptr<Clip> clip;  // a state without one lasts a second
    float speed = 1;
    std::string speedBy;  // the parameter its speed is multiplied with
    DESCRIBE(State, void, name, clip, speed, speedBy)
    REQUIRED(name)
    int speedParameter = -1;
    std::vector<Way> ways;
    std::vector<const StateBehaviour*> behaviours;
  };

  std::vector<Parameter> parameters;
  std::vector<State> states;
  std::vector<Way> fromAny;

  /// -1 if there is none.
  int FindParameter(std::string_view name) const;
  const State* FindState(std::string_view name) const;

 private:
  Ref<Object> behaviours_;  // a prototype that carries them
};

}  // namespace engine
