/*
 * Runs a shooting gallery by turning the events of a rhythm game into duck animations, gunshots,
 * particles and rewards. Using the gallery asks for the entrance fee, and the callback builds a
 * DuckScene and hands it to the pushed minigame state, which keeps it alive while the game runs.
 * The scene hides the ducks at first, triggers a duck as its marker nears the ring, and hides or
 * shoots it according to the tap. Its destructor undoes what its constructor changed.
 */
#include "engine/animation/animator.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "minigames/fair/at_machine.h"
#include "minigames/rhythm/rhythm_sounds.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"
#include "player/inventory/tickets_manager.h"
#include "ports/crafting.h"

using Common::Managers::Manager;
using engine::vec3, engine::Object;
using enum Gameplay::Audio::GameSound;

/// A shooting gallery where ducks pop up to the beat: one duck for each beat type.
class DuckShooter : public InteractiveObject {
 public:
  std::vector<engine::Ref<engine::Animator>> ducks;
  engine::Ref<Object> shotgun, eyes;
  std::shared_ptr<engine::Template> hitParticles, missParticles;
  DESCRIBE(DuckShooter, InteractiveObject, ducks, shotgun, eyes, hitParticles, missParticles)
  REQUIRED(ducks, shotgun, eyes)

  AtMachine player;

  void OnUse() override {
    if (!AtMachine::CanTake()) return;
    TicketsManager::TakeEntranceFeeIfPossible(
        [gallery = engine::Ref<DuckShooter>(*this)] {
          // The reference is empty if the gallery is gone by the time this callback runs, and then
          // no game starts.
          if (gallery) gallery->StartMinigame();
        },
        !player.HasStayedNearby());
  }

 private:
  void StartMinigame();
};
REGISTER_COMPONENT(DuckShooter)

namespace {
class DuckScene : public RhythmScene {
 public:
  explicit DuckScene(DuckShooter& gallery) : gallery_(gallery) {
    gallery.player.Take(*gallery.eyes, {});
    gallery.shotgun->SetActive(true);
    // Unscaled animation keeps the ducks moving even when the game's clock is slowed or stopped.
    for (auto& duck : gallery.ducks) duck->unscaled = true;
    AllDucks("hide");
  }
  // Without a gallery there is nothing left to restore. Single ducks can be gone too, so each is
  // checked.
  ~DuckScene() override {
    if (!gallery_) return;
    gallery_->player.LetGo();
    AllDucks("reset");
    for (auto& duck : gallery_->ducks)
      if (duck) duck->unscaled = false;
    gallery_->shotgun->SetActive(false);
  }

  GameType GetGameType() const override { return GameType::DUCKS; }
  bool CanGoOn() const override { return gallery_ && gallery_->player; }

  void SetTempo(float speed) override {
    // The speed never drops below normal: 0.75 becomes 1, while 1.5 stays 1.5.
    for (auto& duck : gallery_->ducks) duck->speed = std::max(1.0f, speed);
  }
  void OnSpawnBlob(int beatType) override { PlayOnBeat(DUCK_SOUND, beatType, 0.6f); }
  void OnBlobInShootZone(int beatType) override { Duck(beatType).SetTrigger("reset"); }
  void OnCorrectHit(int beatType) override {
    Shoot(beatType);
    Duck(beatType).SetTrigger("shoot");
    Show(gallery_->hitParticles, beatType);
  }
  void OnIncorrectHit(int beatType) override {
    Shoot(beatType);
    Duck(beatType).SetTrigger("hide");
    Show(gallery_->missParticles, beatType);
  }
  void OnBlobFall(int beatType) override {
    Duck(beatType).SetTrigger("hide");
    PlayOnBeat(DANCE_WRONG);
  }
  void OnCorrectSequence() override { PlayOnBeat(DANCE_CHEER); }
  void OnSuccessScene() override {
    PlayOnBeat(DANCE_CHEER);
    DropRewards();
  }

 private:
  // Wraps around when there are fewer ducks than beat types: with three ducks, beat types 1 and 4
  // both give duck 0. Beat types start at 1, and the list must not be empty.
  engine::Animator& Duck(int beatType) {
    return *gallery_->ducks[std::size_t(beatType - 1) % gallery_->ducks.size()];
  }
  void AllDucks(const char* trigger) {
    for (auto& duck : gallery_->ducks)
      if (duck) duck->SetTrigger(trigger);
  }
  void Shoot(int beatType) {
    PlayOnBeat(RIFLE_SHOOT, beatType, 0.8f);
    // Turns the gun by 9 degrees per beat type around the middle one: 171 for type 1, 180 for type
    // 2 and 189 for type 3.
    gallery_->shotgun->SetLocalAngles({0, 180 + 9.0f * float(beatType - 2), 0});
    if (auto* gun = gallery_->shotgun->GetInChildren<engine::Animator>()) {
      gun->unscaled = true;
      gun->SetTrigger("shot");
    }
  }
  void Show(const std::shared_ptr<engine::Template>& particles, int beatType) {
    // The particle templates are optional, unlike the ducks and the shotgun.
    if (!particles) return;
    Object& effect = engine::Instantiate(*particles, &gallery_->Owner());
    effect.SetPosition(Duck(beatType).Owner().Position() + vec3(0, 0.2f, 0));
  }
  /// Drops two random resources in front of the gallery.
  void DropRewards() {
    // Each drop picks the left or the right side on its own, so both can land on the same side. A
    // draw that yields no resource is skipped.
    const Object& gallery = gallery_->Owner();
    for (int i = 0; i < 2; ++i)
      if (auto resource = CraftingCatalogue::get().RandomResource())
        Pickups::Drop(ResourcePickup(*resource),
                      gallery.ToWorld(vec3(engine::Random::Range(0, 2) ? 1 : -1, 0.5f, 2)),
                      vec3(0));
  }

  engine::Ref<DuckShooter> gallery_;
};
}  // namespace

void DuckShooter::StartMinigame() {
  auto start = std::make_shared<States::RhythmicMinigameStateStartParameter>();
  start->graphicScene = std::make_shared<DuckScene>(*this);
  Manager::Get<Common::Managers::StateMachineManager>().PushState<States::RhythmicMinigameState>(
      start);
}
