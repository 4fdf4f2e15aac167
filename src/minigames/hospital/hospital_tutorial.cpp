#include "engine/core/clock.h"
#include "guides/generic_tutorial.h"
#include "minigames/hospital/hospital_upgrades_fragment.h"
#include "minigames/hospital/patient.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "screens/play/controls_for.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/play/play.h"
#include "voxel/core/standing.h"

namespace {
using engine::Object;

/// Brings a new doctor his first patient and, once he has the coins for it, leads him to better
/// equipment. Whoever did that already never sees it, and nothing has to be done. What the cure
/// itself needs is told on its own screen.
class HospitalTutorial : public engine::Component {
 public:
  DESCRIBE(HospitalTutorial, engine::Component)

  void OnFrame() override {
    auto& guide = *Owner().Get<GenericTutorial>();
    const bool playing = States::IsPlaying();
    if (guide.IsRunning()) {
      constexpr double LongestStep = 15;
      if (playing != startedInPlay_ || engine::Clock::SinceStart() > began_ + LongestStep ||
          HasNextEquipment())
        guide.EndTutorial();
      return;
    }
    constexpr float TimeToArrive = 2.5f;  // seconds
    inPlay_ = playing ? inPlay_ + engine::Clock::Delta() : 0;
    const auto& hospital = *HospitalManager::get();
    if (HasNextEquipment() || (playing && inPlay_ < TimeToArrive)) return;
    if (hospital.curedPatients() == 0) {
      if (playing && !std::exchange(met_, true)) MeetPatient();
    } else if (hospital.coins() >= hospital.PriceOf(Next)) {
      if (playing && !std::exchange(sawButton_, true)) ShowButton();
      if (!playing && !sawEquipment_) ShowEquipment();
    }
  }

 private:
  static constexpr int Next = 1;  // the first that has to be bought
  static bool HasNextEquipment() { return HospitalManager::get()->upgrades[Next].level > 0; }

  void Show(Object* element, GenericTutorial::Shape shape, std::string key, std::string words) {
    if (!element) return;
    auto& guide = *Owner().Get<GenericTutorial>();
    guide.tutorialSteps = {{.element = element,
                            .shape = shape,
                            .infoKey = std::move(key),
                            .infoDefaultText = std::move(words)}};
    if (auto* button = element->Get<engine::Button>())
      guide.tutorialSteps[0].tutorialCallbacks = {{.buttonsToActivate = {button}}};
    guide.StartTutorial();
    began_ = engine::Clock::SinceStart();
    startedInPlay_ = States::IsPlaying();
  }

  void MeetPatient() {
    constexpr float Before = 3, Aside = 1.3f;  // where the player sees him
    const Player* doctor = Player::get();
    MobsManager* mobs = MobsManager::get();
    const auto place = doctor && mobs ? Dunmarl::Standing::Nearest(
                                            doctor->Feet() + Before * doctor->Owner().Forward() +
                                                Aside * doctor->Owner().Right(),
                                            {.width = 0.6f, .height = 1.6f})
                                      : std::nullopt;
    if (!place) return;
    auto* person =
        dynamic_cast<HumanMob*>(mobs->Spawn({.kind = MobsContainer::GetMobByName("Person"),
                                             .place = *place,
                                             .randomNumber = engine::Random::Value(),
                                             .yRotation = doctor->Owner().Angles().y + 180}));
    if (!person) return;
    person->home = *place;
    person->Listen();
    const bool touch = ControlsFor::InUse() == ControlsFor::Hands::Touch;
    Show(&person->Owner(), GenericTutorial::Shape::RECT,
         touch ? "hospital.lesson.meet.touch" : "hospital.lesson.meet",
         touch ? "Doctor, your first patient is here! Look at him, and touch the heart."
               : "Doctor, your first patient is here! Look at him, and press C.");
  }

  void ShowButton() {
    auto* view = States::GameplayStateConnector::Current();
    Show(view ? view->Owner().Find("doctorButton") : nullptr, GenericTutorial::Shape::CIRCLE,
         "hospital.lesson.coins", "You can buy your first thermometer! Press I.");
  }

  void ShowEquipment() {
    auto* panel = engine::FindFirst<HospitalUpgradesFragment>();
    if (!panel || !panel->Owner().Active()) return;
    sawEquipment_ = true;
    Object* row = panel->Owner().Find(engine::Join("item", Next));
    Show(row ? row->Find("buy") : nullptr, GenericTutorial::Shape::RECT, "hospital.lesson.buy",
         "With it you can heal fevers, too.");
  }

  float inPlay_ = 0;
  double began_ = 0;
  bool startedInPlay_ = false;
  bool met_ = false, sawButton_ = false, sawEquipment_ = false;  // since the game was started
};
REGISTER_COMPONENT(HospitalTutorial)
}  // namespace
