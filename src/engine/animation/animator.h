// Moves an object and what is below it as a Controller says.
//
//   <object name="person"> <Animator controller="figures/two-legs/motion"/> ... </object>
//
//   animator->SetBool("walking", true);
//   animator->SetTrigger("wave");
//
// Names that the controller or the object doesn't have do nothing.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/controller.h"
#include "engine/core/object.h"

namespace engine {

/// Begins with the controller's first state whenever its object is switched on, and finds the
/// parts it moves anew. Switching only the component off stops it where it is. What a state moved
/// and the next one doesn't, returns to the way it stood before. Once a motion has come to its end
/// the parts are left alone, and the animator costs next to nothing. A copy made of an object in
/// motion takes the pose of that moment for its rest: copy the template instead.
class Animator : public Component {
 public:
  /// May be replaced at any time, by none too. Parameters of the same name keep their values.
  std::shared_ptr<Controller> controller;
  float speed = 1;
  bool unscaled = false;  // goes by real time, also while the game's time stands still
  DESCRIBE(Animator, Component, controller, speed, unscaled)

  bool HasParameter(std::string_view name) const;
  /// A trigger stays set until a way to another state takes it.
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value);
  void SetFloat(std::string_view name, float value);
  void SetInt(std::string_view name, int value);
  bool GetBool(std::string_view name);
  float GetFloat(std::string_view name);
  int GetInt(std::string_view name);

  /// Empty while nothing is played.
  const std::string& StateName() const;
  /// The last state's pose is still fading into this one's motion.
  bool IsInTransition() const { return fadeLeft_ > 0; }
  /// Passes of the state's clip: 0.5 is its middle, 1.5 the middle of the second pass.
  float NormalizedTime() const;
  /// Goes there at once. In the state that is played already this only moves the time.
  void Play(std::string_view state, float normalizedTime = 0);
  /// Seconds of the controller's clip of this name, without folders; 0 if there is none.
  float ClipLength(std::string_view clip) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct AnimatorSteps;
  using State = Controller::State;
  using Way = Controller::Way;
  using Behaviours = std::vector<std::pair<const State*, std::unique_ptr<Component>>>;

  /// One thing that a clip moves. Rotations are kept as x, y, z, w.
  struct Part {
    Part(Object& object, Component* component, const Clip::Property& property);
    vec4 Unmoved() const;
    vec4 At(float time) const;
    void Show(vec4 value);

    Ref<Object> object;
    Ref<Component> component;  // none for what the object itself has
    Clip::Property property;
    vec4 rest{0};                        // as it stood before
    vec4 from, shown;                    // how it was moved when the fade began, and now
    const Clip::Track* track = nullptr;  // none: on its way back to rest
  };

  void Advance();
  void Follow();
  void Begin();
  void End();
  void Enter(const State* state, float fade, float normalizedTime = 0);
  void BindParts();
  void ShowParts();
  void SendEvents(double before);
  void Tell(const State* state, void (StateBehaviour::*what)(Animator&, float), float time);
  const Way* FindWay(double before, double& now) const;
  bool Holds(const Controller::Condition& condition) const;
  float* Find(std::string_view name, Controller::Parameter::Kind kind);
  double Length() const { return state_ && state_->clip ? state_->clip->length : 1; }

  std::shared_ptr<Controller> playing_;
  std::vector<float> parameters_;  // the values of playing_'s
  Behaviours behaviours_;
  std::vector<Part> parts_;
  const State* state_ = nullptr;
  double time_ = 0;  // seconds of the clip
  float fadeLeft_ = 0, fadeLength_ = 0;
  bool still_ = false;       // everything stands where it will stay
  std::uint32_t entry_ = 0;  // grows with every state entered: calls of the game's may change it
  /// Left while their own code was perhaps still running.
  std::vector<std::pair<std::shared_ptr<Controller>, Behaviours>> retired_;
};

}  // namespace engine
