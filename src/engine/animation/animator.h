// Animates an object and its descendants with the state machine of a Controller.
//
//   <object name="person"> <Animator controller="figures/two-legs/motion"/> ... </object>
//
//   animator->SetBool("walking", true);
//   animator->SetTrigger("wave");
//
// A parameter, state or part name that doesn't exist is ignored.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/controller.h"
#include "engine/core/object.h"

namespace engine {

/// Whenever its object is activated, the animator starts in the controller's first state and looks
/// up the animated parts again. Disabling only the component freezes the pose. A part that one
/// state animates and the next doesn't returns to its rest pose. After a clip has ended, the
/// animator writes nothing and costs almost nothing. A copy of an object that is being animated
/// takes the current pose as its rest pose, so copy the template instead.
class Animator : public Component {
 public:
  /// The animation state machine. It may be replaced or set to null at any time; parameters with
  /// the same name keep their values.
  std::shared_ptr<Controller> controller;
  float speed = 1;
  bool unscaled = false;  // runs on real time, so it also plays while the game is paused
  DESCRIBE(Animator, Component, controller, speed, unscaled)

  bool HasParameter(std::string_view name) const;
  /// Sets the trigger parameter with this name. It stays set until a transition consumes it.
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value);
  bool GetBool(std::string_view name);
  float GetFloat(std::string_view name);
  int GetInt(std::string_view name);

  /// The current state's name; empty while nothing is playing.
  const std::string& StateName() const;
  /// True while the previous state's pose is cross-fading into the current clip.
  bool IsInTransition() const { return fadeLeft_ > 0; }
  /// The time in the current state, in clip lengths: 0.5 is the middle of the clip, 1.5 the middle
  /// of its second pass.
  float NormalizedTime() const;
  /// Switches to the state without a cross-fade. If that state is already playing, only its time
  /// changes.
  void Play(std::string_view state, float normalizedTime = 0);
  /// The length in seconds of the controller's clip with this name (without folders); 0 if there is
  /// no such clip.
  float ClipLength(std::string_view clip) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct AnimatorSteps;
  using State = Controller::State;
  using Transition = Controller::Transition;
  using Behaviours = std::vector<std::pair<const State*, std::unique_ptr<Component>>>;

  /// Connects a track of a clip to the property of the object that it animates. Rotations are
  /// stored as x, y, z, w.
  struct Binding {
    Binding(Object& object, Component* component, const Clip::Property& property);
    /// The animated value that leaves the property as it is without animation.
    vec4 Neutral() const;
    vec4 At(float time) const;
    void Show(vec4 value);

    Ref<Object> object;
    /// The component that owns the animated property; null for the object's own position, rotation,
    /// scale and active flag.
    Ref<Component> component;
    Clip::Property property;
    vec4 rest{0};      // the property's value without any animation
    vec4 from, shown;  // the animated value when the cross-fade began, and now
    /// The property's track in the current clip; null while the property fades back to `rest`.
    const Clip::Track* track = nullptr;
  };

  void Advance();
  /// Switches to `controller` if it was replaced.
  void UseController();
  void Begin();
  void End();
  void Enter(const State* state, float fade, float normalizedTime = 0);
  void BindTracks();
  void ApplyPose();
  void SendEvents(double before);
  void Notify(const State* state, void (StateBehaviour::*callback)(Animator&, float), float time);
  /// Finds the first transition that can be taken between the state times `before` and `now`. If it
  /// waits for a point of the clip, `now` is moved back to that point.
  const Transition* FindTransition(double before, double& now) const;
  bool Holds(const Controller::Condition& condition) const;
  float* Find(std::string_view name, Controller::Parameter::Kind kind);
  double Length() const { return state_ && state_->clip ? state_->clip->length : 1; }

  std::shared_ptr<Controller> playing_;
  std::vector<float> parameters_;  // the current values of the parameters of `playing_`
  Behaviours behaviours_;
  std::vector<Binding> bindings_;
  const State* state_ = nullptr;
  double time_ = 0;  // seconds into the current clip
  float fadeLeft_ = 0, fadeLength_ = 0;
  bool poseIsFinal_ = false;  // true once the pose no longer changes
  /// Counts state changes, to notice when a callback has changed the state.
  std::uint32_t entry_ = 0;
  /// Replaced controllers and their behaviours, kept alive because one of their callbacks may still
  /// be running.
  std::vector<std::pair<std::shared_ptr<Controller>, Behaviours>> retired_;
};

}  // namespace engine
