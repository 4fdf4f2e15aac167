/*
 * Leads a new player through the hospital with hints and stores which phases are done, so that
 * progress outlasts a restart. OnFrame picks the next hint from the due phases and from whether
 * the player is in play. Show then hands the steps to the GenericTutorial on the same object, and
 * once that stops running, OnFrame marks the shown phase as done. The phases of the cure itself
 * are completed from outside, through TryToFinishTutorial.
 */
#include "minigames/hospital/hospital_tutorial.h"

#include "engine/core/clock.h"
#include "engine/store/store.h"
#include "minigames/hospital/hospital_upgrades_fragment.h"
#include "minigames/hospital/patient.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "screens/play/controls_for.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/play/play.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(HospitalTutorial)

namespace {
bool UsesTouch() { return ControlsFor::InUse() == ControlsFor::Hands::Touch; }
}  // namespace

bool HospitalTutorial::tutorialFinished() const {
  return engine::Store::GetInt(TUTORIAL_FINISHED) == 1;
}

// A phase beyond the end of tutorialConfig is never due, so a short list skips its last phases
// instead of blocking the later checks. Once the whole tutorial is finished, no phase is due,
// whatever its own key holds.
bool HospitalTutorial::IsDue(Phase phase) const {
  const auto index = std::size_t(phase);
  return index < tutorialConfig.size() && !tutorialFinished() &&
         engine::Store::GetInt(tutorialConfig[index].TUTORIAL_STEP) != 1;
}

bool HospitalTutorial::IsFirstTutorialPhaseCompleted() const {
  return !IsDue(Phase::MeetPatient) && !IsDue(Phase::FirstCure) && !IsDue(Phase::OpenMenu);
}

// Passing false makes a phase due again. A phase without a config entry has no key to write, so
// the call does nothing.
void HospitalTutorial::SetCompleted(Phase phase, bool completed) {
  if (const auto index = std::size_t(phase); index < tutorialConfig.size())
    engine::Store::Set(tutorialConfig[index].TUTORIAL_STEP, int(completed));
}

void HospitalTutorial::TryToFinishTutorial(bool superstar) {
  SetCompleted(Phase::MeetPatient);
  SetCompleted(Phase::FirstCure);
  // An ordinary cure leaves OpenMenu and Equipment due, so their hints can still follow. A
  // superstar ends them too, because the finished flag overrules the single phases in IsDue.
  if (!superstar) return;
  SetCompleted(Phase::Superstar);
  engine::Store::Set(TUTORIAL_FINISHED, 1);
}

// If the player quit before the first cure, the hint with the first patient is repeated.
void HospitalTutorial::OnStart() {
  // MeetPatient records its phase before the patient appears, so without this reset a player who
  // quit in between would get no first patient in the next session.
  if (IsDue(Phase::FirstCure)) SetCompleted(Phase::MeetPatient, false);
}

void HospitalTutorial::OnFrame() {
  auto* guide = Owner().Get<GenericTutorial>();
  if (!guide) return;
  const bool playing = States::IsPlaying();
  if (guide->IsRunning()) {
    // A hint that is shown during play disappears after this many seconds.
    constexpr double MaxHintTime = 15;
    // A hint belongs to the screen it began on: one from play ends when a menu opens, and one from
    // a menu ends on the return to play. The time limit holds in play alone, so the equipment
    // hints can be read at leisure.
    if (playing != hintBeganInPlay_ ||
        (playing && engine::Clock::SinceStart() > hintBegan_ + MaxHintTime))
      guide->EndTutorial();
    return;
  }
  // This is reached in the first frame in which the guide no longer runs, whether the player
  // finished the hint or it was ended above. The exchange empties shownPhase_, so the phase is
  // recorded once.
  if (const auto ended = std::exchange(shownPhase_, std::nullopt)) SetCompleted(*ended);
  // After the player has returned to play, no hint appears for this many seconds.
  constexpr float HintDelay = 2;
  // Leaving play resets the count: a menu opened after 1.5 seconds means another full 2 seconds of
  // waiting afterwards.
  secondsInPlay_ = playing ? secondsInPlay_ + engine::Clock::Delta() : 0;
  const bool arrived = secondsInPlay_ >= HintDelay;
  // Until the first cure, the hints about coins and equipment are held back, even if the player
  // opens the menu.
  if (IsDue(Phase::FirstCure)) {
    if (arrived && IsDue(Phase::MeetPatient)) MeetPatient();
  } else if (!playing) {
    if (IsDue(Phase::Equipment)) ShowEquipment();
  } else if (arrived && IsDue(Phase::OpenMenu)) {
    ShowButton();
  }
}

// The steps must be in place before StartTutorial. The start time and the kind of screen are noted
// for OnFrame, which ends the hint by them.
void HospitalTutorial::Show(Phase phase, std::vector<GenericTutorial::TutorialStep> steps) {
  auto& guide = *Owner().Get<GenericTutorial>();
  guide.tutorialSteps = std::move(steps);
  guide.StartTutorial();
  shownPhase_ = phase;
  hintBegan_ = engine::Clock::SinceStart();
  hintBeganInPlay_ = States::IsPlaying();
}

void HospitalTutorial::MeetPatient() {
  // The first patient appears this many blocks in front of the player and to his right.
  constexpr float Forward = 3, Right = 1.3f;
  // The hint about the first patient counts as done, even if there is no free place for him.
  SetCompleted(Phase::MeetPatient);
  const Player* player = Player::get();
  MobsManager* mobs = MobsManager::get();
  if (!player || !mobs) return;
  // The wanted point may lie inside a wall or in the air, so a nearby place with room for a body
  // 0.6 wide and 1.6 high is used. Without one, no patient comes.
  const auto position = Dunmarl::Standing::Nearest(
      player->Feet() + Forward * player->Owner().Forward() + Right * player->Owner().Right(),
      {.width = 0.6f, .height = 1.6f});
  if (!position) return;
  // Adding 180 degrees turns the patient towards the player: if the player looks along 90, the
  // patient gets 270. The cast gives null if the spawned mob isn't a HumanMob, and then no hint is
  // shown.
  auto* person =
      dynamic_cast<HumanMob*>(mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                                           .position = *position,
                                           .randomNumber = engine::Random::Value(),
                                           .yRotation = player->Owner().Angles().y + 180}));
  if (!person) return;
  person->home = *position;
  person->Listen();
  Show(Phase::MeetPatient,
       {{.element = person->Owner(),
         .shape = GenericTutorial::Shape::RECT,
         .infoKey = UsesTouch() ? "hospital.lesson.meet.touch" : "hospital.lesson.meet",
         .infoDefaultText =
             UsesTouch() ? "Doctor, your first patient is here! Look at him, and touch the heart."
                         : "Doctor, your first patient is here! Look at him, and press C."}});
}

void HospitalTutorial::ShowButton() {
  auto* view = States::GameplayStateConnector::Current();
  engine::Object* button = view ? view->Owner().Find("doctorButton") : nullptr;
  // Without a button there is nothing to point at. Completing the phase keeps OnFrame from trying
  // again in each frame, and lets IsFirstTutorialPhaseCompleted become true.
  if (!button) return SetCompleted(Phase::OpenMenu);
  Show(Phase::OpenMenu,
       {{.element = button,
         .shape = GenericTutorial::Shape::CIRCLE,
         .infoKey = UsesTouch() ? "hospital.lesson.coins.touch" : "hospital.lesson.coins",
         .infoDefaultText = UsesTouch()
                                ? "Well done! Touch this button to see what your coins can buy."
                                : "Well done! Press I to see what your coins can buy.",
         .tutorialCallbacks = {{.buttonsToActivate = {button->Get<engine::Button>()}}}}});
}

void HospitalTutorial::ShowEquipment() {
  auto* panel = engine::FindFirst<HospitalUpgradesFragment>();
  // The phase stays due here, so OnFrame asks again in each frame outside play until the equipment
  // panel is open.
  if (!panel || !panel->Owner().Active()) return;
  SetCompleted(Phase::OpenMenu);  // the player may have opened this menu before the hint about it
  // The paths start with the row names that HospitalUpgradesFragment::Init gives, such as item0,
  // so the two must change together.
  auto step = [&](const char* element, const char* key, const char* english) {
    return GenericTutorial::TutorialStep{.element = panel->Owner().Find(element),
                                         .shape = GenericTutorial::Shape::RECT,
                                         .infoKey = key,
                                         .infoDefaultText = english};
  };
  Show(Phase::Equipment,
       {step("item0/picture", "hospital.lesson.equipment",
             "This is your equipment. Each piece heals another illness."),
        step("item1/picture", "hospital.lesson.buy",
             "Save up for the thermometer. With it you can heal fevers, too."),
        step("bar", "hospital.lesson.level",
             "Every cure brings experience. Higher levels unlock more equipment.")});
}
