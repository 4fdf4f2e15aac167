/*
 * Makes people dance while they are on a dance floor, and colours its lights. The area looks for
 * people inside it at intervals, gives each a Danceable and renews its end time. Once these calls
 * stop, the frame update ends the dance. Dancing swaps the animator's controller and switches off
 * the navigator, and the end undoes both.
 */
#include "minigames/rhythm/danceable.h"

#include "common/core/collections.h"
#include "engine/core/clock.h"
#include "engine/graphics/air.h"
#include "interactive/interactive_object.h"
#include "mobs/mob_navigator.h"
#include "player/looks/player_graphic.h"

REGISTER_COMPONENT(Danceable)

namespace Clock = engine::Clock;

void Danceable::OnFloor() {
  danceEndTime_ = Clock::Time() + RESET_TIMER;
  // If the figure is missing, the flag stays false and the next call tries again.
  if (!isDancing_) Dance(true);
}

void Danceable::OnFrame() {
  if (!isDancing_) return;
  if (Clock::Time() > danceEndTime_) return Dance(false);
  // After a rhythm game the person's animator is in the state "Idle", so the dance must be started
  // again.
  if (humanAnimator_ && humanAnimator_->StateName() == "Idle") BeginDance();
}

void Danceable::BeginDance() {
  constexpr const char* danceTriggers[] = {"dance1", "dance2", "dance3", "dance4"};
  // The choice depends on the person's number, so each keeps the same dance: number 6 gives 6 % 4
  // = 2, which is "dance3".
  humanAnimator_->SetTrigger(danceTriggers[Owner().Get<HumanMob>()->Number() % 4]);
}

void Danceable::Dance(bool on) {
  auto* person = Owner().Get<HumanMob>();
  auto* figure = Owner().GetInChildren<PlayerGraphic>();
  // At the end of a dance this leaves `isDancing_` true, so OnFrame tries again in each frame
  // until the figure is back.
  if (!person || !figure || !figure->animator()) return;
  isDancing_ = on;
  if (person->navigator()) person->navigator()->SetEnabled(!on);
  if (on) {
    humanAnimator_ = figure->animator();
    // Call this with true only when no dance is on. Otherwise the party controller would be saved
    // as the person's own.
    oldAnimator_ = std::exchange(humanAnimator_->controller,
                                 engine::Load<engine::Controller>("rhythm/party_animator"));
    BeginDance();
  } else if (humanAnimator_) {
    humanAnimator_->controller = oldAnimator_;
  }
}

/// Makes all people inside its collider dance.
class DanceArea : public engine::Component {
 public:
  DESCRIBE(DanceArea, engine::Component)

  void OnStart() override { StartRoutine(Invite()); }

 private:
  engine::Routine Invite() {
    while (true) {
      // The point tested lies half a unit above the person's position, so feet level with the
      // collider's lower edge still count.
      if (auto* area = Owner().Get<engine::Collider>())
        for (HumanMob* person : engine::FindAll<HumanMob>())
          if (area->WorldBounds().Contains(person->Owner().Position() + engine::vec3(0, 0.5f, 0)))
            person->Owner().GetOrAdd<Danceable>().OnFloor();
      // Twice as often as dances run out, so that a dance doesn't stop between two calls.
      co_await engine::Seconds(Danceable::RESET_TIMER / 2);
    }
  }
};
REGISTER_COMPONENT(DanceArea)

/// Gives the Light of the same object a new random colour after each interval.
class DiscoLight : public engine::Component {
 public:
  // The light changes its colour each time this many seconds have passed.
  float interval = 0.5f;
  float value = 0.8f, saturation = 1;
  DESCRIBE(DiscoLight, engine::Component, interval, value, saturation)

  void OnFrame() override {
    auto* light = Owner().Get<engine::Light>();
    if (!light || Clock::Time() < nextChange_) return;
    nextChange_ = Clock::Time() + interval;
    const float hue = engine::Random::Range(0.0f, 1.0f) * 6;
    // Converts hue, saturation and value to one colour channel. With the default fields, hue 0
    // gives 0.8 for red and 0 for green and blue.
    auto channel = [&](float offset) {
      const float k = std::fmod(offset + hue, 6.0f);
      return value * (1 - saturation * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f));
    };
    light->color = {channel(5), channel(3), channel(1), 1};
  }

 private:
  double nextChange_ = 0;
};
REGISTER_COMPONENT(DiscoLight)
