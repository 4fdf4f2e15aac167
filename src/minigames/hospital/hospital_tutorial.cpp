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
constexpr int FirstToBuy = 1;  // the player owns equipment 0 from the start

bool HasBoughtEquipment() { return HospitalManager::get()->upgrades[FirstToBuy].level > 0; }
bool UsesTouch() { return ControlsFor::InUse() == ControlsFor::Hands::Touch; }
}  // namespace

bool HospitalTutorial::tutorialFinished() const {
  return engine::Store::GetInt(TUTORIAL_FINISHED) == 1;
}

bool HospitalTutorial::IsDue(Phase phase) const {
  const auto index = std::size_t(phase);
  return index < tutorialConfig.size() && !tutorialFinished() &&
         engine::Store::GetInt(tutorialConfig[index].TUTORIAL_STEP) != 1;
}

void HospitalTutorial::SetCompleted(Phase phase, bool completed) {
  if (const auto index = std::size_t(phase); index < tutorialConfig.size())
    engine::Store::Set(tutorialConfig[index].TUTORIAL_STEP, int(completed));
}

void HospitalTutorial::TryToFinishTutorial(bool superstar) {
  SetCompleted(Phase::MeetPatient);
  SetCompleted(Phase::FirstCure);
  if (!superstar) return;
  SetCompleted(Phase::Superstar);
  engine::Store::Set(TUTORIAL_FINISHED, 1);
}

// A player who left before the first cure meets a patient again.
void HospitalTutorial::OnStart() {
  if (IsDue(Phase::FirstCure)) SetCompleted(Phase::MeetPatient, false);
}

void HospitalTutorial::OnFrame() {
  auto* guide = Owner().Get<GenericTutorial>();
  if (!guide) return;
  const bool playing = States::IsPlaying();
  if (guide->IsRunning()) {
    constexpr double LongestHint = 15;  // seconds
    if (playing != hintBeganInPlay_ || engine::Clock::SinceStart() > hintBegan_ + LongestHint ||
        HasBoughtEquipment())
      guide->EndTutorial();
    return;
  }
  constexpr float TimeToArrive = 2.5f;  // seconds
  secondsInPlay_ = playing ? secondsInPlay_ + engine::Clock::Delta() : 0;
  if (HasBoughtEquipment() || (playing && secondsInPlay_ < TimeToArrive)) return;
  const auto& hospital = *HospitalManager::get();
  if (!IsFirstTutorialPhaseCompleted()) {
    if (playing && IsDue(Phase::MeetPatient)) MeetPatient();
  } else if (hospital.coins() >= hospital.PriceOf(FirstToBuy)) {
    if (playing && IsDue(Phase::OpenMenu)) ShowButton();
    if (!playing && IsDue(Phase::BuyEquipment)) ShowEquipment();
  }
}

void HospitalTutorial::Show(Phase phase, engine::Object* element, GenericTutorial::Shape shape,
                            std::string key, std::string words) {
  if (!element) return;
  SetCompleted(phase);
  auto& guide = *Owner().Get<GenericTutorial>();
  guide.tutorialSteps = {{.element = element,
                          .shape = shape,
                          .infoKey = std::move(key),
                          .infoDefaultText = std::move(words)}};
  if (auto* button = element->Get<engine::Button>())
    guide.tutorialSteps[0].tutorialCallbacks = {{.buttonsToActivate = {button}}};
  guide.StartTutorial();
  hintBegan_ = engine::Clock::SinceStart();
  hintBeganInPlay_ = States::IsPlaying();
}

void HospitalTutorial::MeetPatient() {
  constexpr float Ahead = 3, Aside = 1.3f;  // from the player, in blocks
  SetCompleted(Phase::MeetPatient);         // even if there is no room for a patient
  const Player* doctor = Player::get();
  MobsManager* mobs = MobsManager::get();
  if (!doctor || !mobs) return;
  const auto place = Dunmarl::Standing::Nearest(
      doctor->Feet() + Ahead * doctor->Owner().Forward() + Aside * doctor->Owner().Right(),
      {.width = 0.6f, .height = 1.6f});
  if (!place) return;
  auto* person =
      dynamic_cast<HumanMob*>(mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                                           .place = *place,
                                           .randomNumber = engine::Random::Value(),
                                           .yRotation = doctor->Owner().Angles().y + 180}));
  if (!person) return;
  person->home = *place;
  person->Listen();
  Show(Phase::MeetPatient, &person->Owner(), GenericTutorial::Shape::RECT,
       UsesTouch() ? "hospital.lesson.meet.touch" : "hospital.lesson.meet",
       UsesTouch() ? "Doctor, your first patient is here! Look at him, and touch the heart."
                   : "Doctor, your first patient is here! Look at him, and press C.");
}

void HospitalTutorial::ShowButton() {
  auto* view = States::GameplayStateConnector::Current();
  Show(Phase::OpenMenu, view ? view->Owner().Find("doctorButton") : nullptr,
       GenericTutorial::Shape::CIRCLE,
       UsesTouch() ? "hospital.lesson.coins.touch" : "hospital.lesson.coins",
       UsesTouch() ? "You can buy your first thermometer! Touch this button."
                   : "You can buy your first thermometer! Press I.");
}

void HospitalTutorial::ShowEquipment() {
  auto* panel = engine::FindFirst<HospitalUpgradesFragment>();
  if (!panel || !panel->Owner().Active()) return;
  SetCompleted(Phase::OpenMenu);
  engine::Object* row = panel->Owner().Find(engine::Join("item", FirstToBuy));
  Show(Phase::BuyEquipment, row ? row->Find("buy") : nullptr, GenericTutorial::Shape::RECT,
       "hospital.lesson.buy", "With it you can heal fevers, too.");
}
