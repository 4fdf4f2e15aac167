// A controller is an animation state machine: a list of states and the transitions between them.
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
// Playback starts in the first state. Parameters are set through an Animator. A transition (<to>)
// is taken when all its `when` conditions hold, separated by commas: "wave", "not walking", "pace
// above 2", "pace below 2", "lives is 3". With `after`, it also waits for that point of the clip
// (0.5 is the middle; in a looping clip, the middle of any pass). A transition without conditions
// is taken at the end of the clip. The transitions in <any> apply to every state and are checked
// first; they re-enter the current state only on a trigger. Any other element in a state is a
// StateBehaviour. A short clip can be written inside its state instead of in a file: <clip
// length="0.3">...</clip>.
//
// A controller can extend another one and list only what differs:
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

/// Callbacks for entering, staying in and leaving a state. Subclasses are described and registered
/// like components, and are named inside a controller's <state>. Each animator has its own
/// instances. `normalizedTime` counts clip lengths: 0.5 is the middle of the clip, 1.5 the middle
/// of its second pass.
class StateBehaviour : public Component {
 public:
  DESCRIBE(StateBehaviour, Component)
  virtual void OnEnter(Animator&, float /*normalizedTime*/) {}
  /// Called in every frame in which the animator advances in this state.
  virtual void OnUpdate(Animator&, float /*normalizedTime*/) {}
  virtual void OnExit(Animator&, float /*normalizedTime*/) {}
};

class Controller : public Resource {
 public:
  static constexpr std::string_view Extensions = ".controller";
  static std::shared_ptr<Controller> FromFile(const std::string& file);
  /// Parses a controller from XML text; null if it can't be read. `name` stands for the file in
  /// error messages.
  static std::shared_ptr<Controller> FromText(std::string_view text, const std::string& name);
  ~Controller() override;

  struct Parameter {
    enum Kind { Trigger, Bool, Float, Int } kind;
    std::string name;
    float value;  // the parameter's initial value; for a Bool, 1 means true
  };
  struct Condition {
    enum Test { Is, IsNot, Above, Below } test;
    int parameter;  // its index in Controller::parameters
    float value;
  };
  struct State;
  struct Transition {
    const State* to;
    std::vector<Condition> when;
    /// How much of the current clip plays before the transition, in clip lengths; 0 doesn't wait.
    float after;
    float fade;  // the length of the transition's cross-fade, in seconds
  };
  struct State {
    std::string name;
    std::shared_ptr<Clip> clip;  // null animates nothing and counts as one second long
    float speed = 1;
    std::string speedBy;  // name of a parameter that multiplies the speed; empty for none
    DESCRIBE(State, void, name, clip, speed, speedBy)
    REQUIRED(name)
    int speedParameter = -1;  // the index of the parameter `speedBy`
    std::vector<Transition> transitions;
    std::vector<const StateBehaviour*> behaviours;
  };

  std::vector<Parameter> parameters;
  std::vector<State> states;
  std::vector<Transition> fromAny;  // those that apply to every state

  /// The named parameter's index into `parameters`; -1 if there is no such parameter.
  int FindParameter(std::string_view name) const;
  const State* FindState(std::string_view name) const;

 private:
  Ref<Object> behaviours_;  // a prototype object that owns the states' behaviours
};

}  // namespace engine
