/*
 * Plays a controller's states on an object and its children. Each frame Advance moves the time,
 * looks for a transition, sends clip events, informs the state's behaviours and applies the pose,
 * in that order. All state changes go through Enter, which raises entry_; code that calls out
 * compares entry_ afterwards and stops if a callback has changed the state. Bindings remember each
 * animated property's rest value, so poses can be blended and undone. `controller` is what was
 * assigned, `playing_` what is in use, and UseController brings them together.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/lifecycle.h"
#include "engine/core/loop.h"

namespace engine {

REGISTER_COMPONENT(Animator)

struct AnimatorSteps {
  static void Run() {
    detail::ForEachLive<Animator>([](Animator& animator) {
      if (animator.Running()) animator.Advance();
      return false;
    });
  }
};
static LoopStep animate(Phase::Animation, AnimatorSteps::Run);

// ---- Parameters ---------------------------------------------------------------------------------

using Parameter = Controller::Parameter;

bool Animator::HasParameter(std::string_view name) const {
  return controller && controller->FindParameter(name) >= 0;
}

// Switches to a newly assigned controller first, so that a value set right after the assignment
// reaches the new parameters. An unknown name or a wrong kind gives null; the setters then do
// nothing and the getters return 0 or false.
float* Animator::Find(std::string_view name, Parameter::Kind kind) {
  UseController();
  int found = playing_ ? playing_->FindParameter(name) : -1;
  return found >= 0 && playing_->parameters[found].kind == kind ? &parameters_[found] : nullptr;
}

void Animator::SetTrigger(std::string_view name) {
  // Stays at 1 until a transition that tests it is taken, or until ResetTrigger or End clears it.
  if (float* value = Find(name, Parameter::Trigger)) *value = 1;
}
void Animator::ResetTrigger(std::string_view name) {
  if (float* value = Find(name, Parameter::Trigger)) *value = 0;
}
void Animator::SetBool(std::string_view name, bool on) {
  if (float* value = Find(name, Parameter::Bool)) *value = on;
}
void Animator::SetFloat(std::string_view name, float number) {
  if (float* value = Find(name, Parameter::Float)) *value = number;
}
void Animator::SetInt(std::string_view name, int number) {
  if (float* value = Find(name, Parameter::Int)) *value = static_cast<float>(number);
}
bool Animator::GetBool(std::string_view name) {
  float* value = Find(name, Parameter::Bool);
  return value && *value != 0;
}
float Animator::GetFloat(std::string_view name) {
  float* value = Find(name, Parameter::Float);
  return value ? *value : 0;
}
int Animator::GetInt(std::string_view name) {
  float* value = Find(name, Parameter::Int);
  return value ? static_cast<int>(*value) : 0;
}

// ---- States -------------------------------------------------------------------------------------

const std::string& Animator::StateName() const {
  static const std::string none;
  return state_ ? state_->name : none;
}

// Not wrapped for looping clips: 2.25 means a quarter of the way through the third pass.
float Animator::NormalizedTime() const { return static_cast<float>(time_ / Length()); }

// Compares the name with the part of the clip's path after its last slash, or with the whole path
// if it has none. Returns 0 if no state has such a clip.
float Animator::ClipLength(std::string_view name) const {
  if (controller)
    for (const State& state : controller->states)
      if (state.clip && state.clip->path.substr(state.clip->path.rfind('/') + 1) == name)
        return state.clip->length;
  return 0;
}

void Animator::Play(std::string_view name, float normalizedTime) {
  UseController();
  const State* state = playing_ && Running() ? playing_->FindState(name) : nullptr;
  if (!state) return;
  if (state != state_) return Enter(state, 0, normalizedTime);
  // Replaying the current state only moves its time; OnExit and OnEnter aren't called and a
  // running fade goes on.
  time_ = normalizedTime * Length();
  // Without this, ApplyPose would return early after a finished clip.
  poseIsFinal_ = false;
  ApplyPose();
}

void Animator::OnEnabled() {
  UseController();
  // UseController may already have begun, hence the check of state_.
  if (!state_ && Running()) Begin();
}

void Animator::OnDisabled() {
  // Ends only when the owner is inactive. If just this component is disabled, the state is kept
  // and goes on from the same time later.
  if (Alive() && Owner().Alive() && !Owner().Active()) End();
}

void Animator::UseController() {
  if (playing_ == controller) return;
  // Runs OnExit while the old controller and its parameters are still in place.
  if (state_) End();
  // A behaviour's OnExit has already switched to the new controller.
  if (playing_ == controller) return;
  std::vector<float> values;
  if (controller)
    for (const Parameter& parameter : controller->parameters) {
      // A parameter with the same name and kind keeps its value across the switch; the others
      // start at the new controller's default.
      int known = playing_ ? playing_->FindParameter(parameter.name) : -1;
      bool same = known >= 0 && playing_->parameters[known].kind == parameter.kind;
      values.push_back(same ? parameters_[known] : parameter.value);
    }
  // Conditions and Find use indices of playing_'s parameters on this list, so both must be
  // replaced before Begin runs any callback.
  parameters_ = std::move(values);
  playing_ = controller;
  if (Running()) Begin();
}

void Animator::Begin() {
  if (!playing_ || playing_->states.empty()) return;
  // Each animator gets its own copies of the behaviours, paired with their state so that Notify
  // can pick them. They must exist before Enter calls OnEnter.
  for (const State& state : playing_->states)
    for (const StateBehaviour* behaviour : state.behaviours)
      behaviours_.emplace_back(&state, Lifecycle::CopyDetached(*behaviour, Owner()));
  Enter(&playing_->states.front(), 0);
}

void Animator::End() {
  // An animator also ends when its owner is deactivated. Restoring the owner's active flag would
  // activate it again.
  std::erase_if(bindings_, [&](const Binding& binding) {
    return binding.property.kind == Clip::Property::Active && binding.object.Get() == &Owner();
  });
  // Entering no state takes the tracks away without a fade, which puts the bound properties back
  // to their rest values.
  Enter(nullptr, 0);
  if (state_) return;  // a behaviour's OnExit has started another state, so the animator goes on
  for (auto& behaviour : behaviours_) behaviour.second->StopRoutines();
  // End may have been called from inside one of these behaviours, so they and their controller are
  // kept alive until the next Advance.
  retired_.emplace_back(playing_, std::exchange(behaviours_, {}));
  // A trigger left over from before must not fire after a restart. Other parameters keep their
  // values.
  for (std::size_t i = 0; i < parameters_.size(); ++i)
    if (playing_->parameters[i].kind == Parameter::Trigger) parameters_[i] = 0;
}

void Animator::Enter(const State* state, float fade, float normalizedTime) {
  // Marks this change as the newest. If OnExit or OnEnter enters another state, that nested call
  // raises entry_ again and this one gives way to it.
  std::uint32_t entry = ++entry_;
  // Read before state_ is cleared, because the time is measured against the old state's length.
  float left = NormalizedTime();
  Notify(std::exchange(state_, nullptr), &StateBehaviour::OnExit, left);
  if (entry != entry_) return;
  state_ = state;
  // Needs the new state_, whose length turns the normalized time into seconds.
  time_ = normalizedTime * Length();
  fadeLeft_ = fadeLength_ = fade;
  poseIsFinal_ = false;
  BindTracks();
  Notify(state, &StateBehaviour::OnEnter, normalizedTime);
  if (entry == entry_) ApplyPose();
}

void Animator::Notify(const State* state, void (StateBehaviour::*callback)(Animator&, float),
                      float time) {
  std::uint32_t entry = entry_;
  // Goes by index and rechecks the size, because a callback may replace the list through End.
  for (std::size_t i = 0; i < behaviours_.size() && entry == entry_; ++i) {
    if (behaviours_[i].first != state) continue;
    auto& behaviour = static_cast<StateBehaviour&>(*behaviours_[i].second);
    Guarded([&] { (behaviour.*callback)(*this, time); }, behaviour.GetType().fullName.c_str());
  }
}

// ---- Time ---------------------------------------------------------------------------------------

void Animator::Advance() {
  // No behaviour of this animator is being called from here, so the retired ones can be destroyed.
  retired_.clear();
  UseController();
  float seconds = (unscaled ? Clock::UnscaledDelta() : Clock::Delta()) * speed;
  // With the clock stopped or a speed of 0, no transition is taken either, even if its conditions
  // hold.
  if (!state_ || seconds == 0) return;

  float pace = state_->speed;
  // The parameter multiplies the state's speed: speed 2 and parameter 0.5 play at normal pace.
  if (state_->speedParameter >= 0) pace *= parameters_[state_->speedParameter];
  double before = time_, now = time_ + seconds * pace;
  // May pull `now` back to the moment at which the transition leaves, so that events beyond it
  // aren't sent.
  const Transition* transition = FindTransition(before, now);
  time_ = now;
  // Fades follow the animator's speed but not the state's pace. The absolute value keeps them
  // running when the animator plays backwards.
  fadeLeft_ = std::max(0.0f, fadeLeft_ - std::abs(seconds));

  std::uint32_t entry = entry_;
  SendEvents(before);
  if (entry == entry_) Notify(state_, &StateBehaviour::OnUpdate, NormalizedTime());
  if (entry == entry_) ApplyPose();
  // An event or behaviour that has changed the state overrides the transition, whose triggers then
  // stay set.
  if (entry != entry_ || !transition) return;
  for (const auto& condition : transition->when)
    if (playing_->parameters[condition.parameter].kind == Parameter::Trigger)
      parameters_[condition.parameter] = 0;
  Enter(transition->to, transition->fade);
}

// Returns the first transition that can be taken, those from any state before the state's own, so
// their order in the controller is their priority. Null if there is none.
const Controller::Transition* Animator::FindTransition(double before, double& now) const {
  auto canTake = [&](const Transition& transition) {
    double earliest = before;
    if (transition.after > 0) {
      double length = Length(), pass = before / length;
      bool everyPass = state_->clip && state_->clip->loop && transition.after <= 1;
      // In a looping clip the exit point comes once per pass. With length 2 and `after` 0.75, a
      // frame starting at 3.4 gets 3.5, and one starting at 3.6 has to wait for 5.5. Otherwise the
      // point, once passed, stays open and the transition leaves as soon as its conditions hold.
      earliest = length * (everyPass ? std::floor(pass - transition.after) + 1 + transition.after
                                     : std::max<double>(pass, transition.after));
      if (earliest > now) return false;
    }
    for (const auto& condition : transition.when)
      if (!Holds(condition)) return false;
    // Changed only once everything holds, so a rejected transition doesn't shorten the frame for
    // the next candidate.
    if (transition.after > 0) now = earliest;
    return true;
  };
  auto needsTrigger = [&](const Transition& transition) {
    return std::any_of(transition.when.begin(), transition.when.end(), [&](const auto& condition) {
      return playing_->parameters[condition.parameter].kind == Parameter::Trigger;
    });
  };
  // A transition from any state into the current one must need a trigger. With a lasting
  // condition, such as a bool, it would restart the state every frame.
  for (const Transition& transition : playing_->fromAny)
    if ((transition.to != state_ || needsTrigger(transition)) && canTake(transition))
      return &transition;
  for (const Transition& transition : state_->transitions)
    if (canTake(transition)) return &transition;
  return nullptr;
}

bool Animator::Holds(const Controller::Condition& condition) const {
  // Every kind is stored as a float, with bools and triggers as 0 or 1, so one comparison serves
  // them all.
  float value = parameters_[condition.parameter];
  switch (condition.test) {
    case Controller::Condition::Is:
      return value == condition.value;
    case Controller::Condition::IsNot:
      return value != condition.value;
    case Controller::Condition::Above:
      return value > condition.value;
    case Controller::Condition::Below:
      return value < condition.value;
  }
  return false;
}

/// Sends the events since the time `before`, once for each pass of a looping clip.
void Animator::SendEvents(double before) {
  const Clip* clip = state_->clip.get();
  if (!clip || clip->events.empty()) return;
  std::uint32_t entry = entry_;
  double now = time_, length = clip->length;
  double last = clip->loop ? std::floor(now / length) : 0;
  // With length 1 and an event at 0.2, going from 0.9 to 2.3 covers passes 0 to 2 and sends the
  // events at 1.2 and 2.2.
  for (double pass = clip->loop ? std::floor(before / length) : 0; pass <= last; ++pass)
    for (const auto& event : clip->events) {
      double at = pass * length + event.at;
      // The start is included and the end is not, so an event exactly on a frame boundary is sent
      // once, by the later frame. Playing backwards sends none.
      if (at < before || at >= now) continue;
      Owner().Send(event.call, event.argument);
      // The event's receiver may have changed the state, and the rest of these events belong to
      // the old one.
      if (entry != entry_) return;
    }
}

// ---- Bindings -----------------------------------------------------------------------------------

namespace {
Component* FindComponent(const Object& object, const Type& type) {
  for (const auto& component : object.Components())
    if (component->Alive() && component->GetType().Is(type)) return component.get();
  return nullptr;
}
vec4 ToVec4(quat q) { return {q.x, q.y, q.z, q.w}; }
// The quaternion's constructor takes w first, while the vector keeps it last.
quat ToQuat(vec4 v) { return {v.w, v.x, v.y, v.z}; }
}  // namespace

void Animator::BindTracks() {
  // Forgets properties whose object or component has been destroyed.
  std::erase_if(bindings_, [](const Binding& binding) {
    return !binding.object || (binding.property.component && !binding.component);
  });
  for (Binding& binding : bindings_) {
    binding.track = nullptr;
    // The fade starts from what is shown now, even in the middle of another fade. Bindings that
    // get no new track stay in the list, so that they can fade back to rest.
    binding.from = binding.shown;
  }
  if (!state_ || !state_->clip) return;
  for (const auto& track : state_->clip->tracks) {
    Object* object = track.object.empty() ? &Owner() : Owner().Find(track.object);
    // A track whose object or component doesn't exist is left out; the others still play.
    if (!object) continue;
    Component* component = nullptr;
    if (track.property.component &&
        !(component = FindComponent(*object, *track.property.component)))
      continue;
    // An existing binding is reused because it knows the true rest value; a new one would take the
    // animated value for it.
    auto binding = std::find_if(bindings_.begin(), bindings_.end(), [&](const Binding& p) {
      return p.object.Get() == object && p.component.Get() == component &&
             p.property == track.property;
    });
    if (binding == bindings_.end())
      binding = bindings_.insert(binding, Binding(*object, component, track.property));
    binding->track = &track;
  }
}

Animator::Binding::Binding(Object& object, Component* component, const Clip::Property& property)
    : object(object), component(component), property(property) {
  switch (property.kind) {
    case Clip::Property::Position:
      rest = vec4(object.LocalPosition(), 0);
      break;
    case Clip::Property::Rotation:
      rest = ToVec4(object.LocalRotation());
      break;
    case Clip::Property::Scale:
      rest = vec4(object.LocalScale(), 0);
      break;
    case Clip::Property::Active:
      rest.x = object.ActiveSelf();
      break;
    case Clip::Property::Component:
      property.field->getNumbers(*component, &rest.x);
  }
  // The object is at rest when it is first bound, so showing the neutral value right away writes
  // nothing.
  from = shown = Neutral();
}

// Position, rotation and scale are stored relative to rest, so neutral means no offset, no turn
// and a factor of 1. Other properties are absolute, and their neutral value is the rest value
// itself.
vec4 Animator::Binding::Neutral() const {
  switch (property.kind) {
    case Clip::Property::Position:
      return vec4(0);
    case Clip::Property::Rotation:
      return ToVec4(NoTurn);
    case Clip::Property::Scale:
      return vec4(1);
    default:
      return rest;
  }
}

vec4 Animator::Binding::At(float time) const {
  if (!track) return Neutral();
  bool turns = property.kind == Clip::Property::Rotation;
  // Numbers without a curve stay neutral: a scale track with only y at 2 gives (1, 2, 1). Rotation
  // curves hold Euler angles, so they start from zero angles and are converted at the end.
  vec4 value = turns ? vec4(0) : Neutral();
  for (int i = 0; i < property.numbers; ++i)
    if (!track->curves[i].keys.empty()) value[i] = track->curves[i].At(time);
  return turns ? ToVec4(FromEuler(vec3(value))) : value;
}

void Animator::Binding::Show(vec4 value) {
  // Saves the write, and leaves changes made by other code alone while the animated value stands
  // still.
  if (value == shown) return;
  shown = value;
  switch (property.kind) {
    case Clip::Property::Position:
      // A rest position of (0, 1, 0) and a value of (0, 0.5, 0) put the object at (0, 1.5, 0).
      return object->SetLocalPosition(vec3(rest) + vec3(value));
    case Clip::Property::Rotation:
      return object->SetLocalRotation(ToQuat(rest) * ToQuat(value));
    case Clip::Property::Scale:
      return object->SetLocalScale(vec3(rest) * vec3(value));
    case Clip::Property::Active:
      return object->SetActive(value.x > 0.5f);
    case Clip::Property::Component:
      return property.field->setNumbers(*component, &value.x);
  }
}

void Animator::ApplyPose() {
  if (poseIsFinal_) return;
  const Clip* clip = state_ ? state_->clip.get() : nullptr;
  double time = time_;
  // Brings the time into one pass: 5.5 with length 2 becomes 1.5, and so does -0.5.
  if (clip && clip->loop) time -= std::floor(time / clip->length) * clip->length;
  float weight = fadeLeft_ > 0 ? 1 - fadeLeft_ / fadeLength_ : 1;
  // Eases the fade in and out: a quarter of the way gives a weight of about 0.16, halfway gives
  // 0.5.
  weight *= weight * (3 - 2 * weight);

  std::uint32_t entry = entry_;
  // Goes by index and checks entry_ after each Show, since a nested Enter may rebuild this list
  // and leave the reference dangling.
  for (std::size_t i = 0; i < bindings_.size(); ++i) {
    Binding& binding = bindings_[i];
    if (!binding.object || (binding.property.component && !binding.component)) continue;
    vec4 value = binding.At(static_cast<float>(time));
    if (weight < 1) {
      // A quaternion and its negative are the same rotation. The one nearer to the start value is
      // used, so that the object turns the shorter way.
      bool negate =
          binding.property.kind == Clip::Property::Rotation && glm::dot(binding.from, value) < 0;
      value = glm::mix(binding.from, negate ? -value : value, weight);
    }
    binding.Show(value);
    if (entry != entry_) return;  // activating an object ran a callback that changed the state
  }
  if (fadeLeft_ > 0) return;
  // Once the fade is over, properties without a track are back at rest and needn't be remembered.
  std::erase_if(bindings_, [](const Binding& binding) { return !binding.track; });
  // With no clip, or at the end of one that doesn't loop, later frames would show the same pose
  // and can be skipped until Enter or Play clears the flag.
  poseIsFinal_ = !clip || (!clip->loop && time_ >= clip->length);
}

}  // namespace engine
