#include <set>

#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "minigames/fair/at_machine.h"
#include "player/inventory/tickets_manager.h"
#include "player/progress/progress_counter.h"
#include "ports/crafting.h"
#include "screens/popups/toast_manager.h"

using Common::Managers::Manager, Common::Managers::StatsManager;
using engine::vec3;

/// The strength tester. A light runs up and down a tower, and the player wins three resources if he
/// strikes while it is near the top.
class Hammertime : public InteractiveObject {
 public:
  static constexpr float HIT_RESULT_TIME = 0.5f, AFTER_HIT_RESET_TIME = 2.5f,
                         WIN_CONDITION = 0.832f;

  engine::Ref<engine::Object> animationParent;  // the camera's place during the game
  engine::Ref<engine::Object> hammerLights;     // the light that runs up and down
  engine::Ref<engine::Object> hammerProgress;   // the bar that grows to show the result
  float height = 1;                             // the distance that the light runs, in units
  // The range of the light's speed: the part of `height` that it runs in a second.
  float minSpeed = 0.6f, maxSpeed = 1.2f;
  DESCRIBE(Hammertime, InteractiveObject, animationParent, hammerLights, hammerProgress, height,
           minSpeed, maxSpeed)
  REQUIRED(animationParent, hammerLights, hammerProgress)

  void OnStart() override { Reset(); }

  void OnUse() override {
    if (player_) {
      if (!hitAnimation_) Strike();
    } else if (PaidStrikes().contains(CellKey())) {
      Begin();
    } else {
      TicketsManager::TakeEntranceFeeIfPossible(
          [machine = engine::Ref<Hammertime>(*this)] {
            if (!machine) return;
            PaidStrikes().insert(machine->CellKey());
            machine->Begin();
          },
          !player_.HasStayedNearby());
    }
  }

  void OnFrame() override {
    if (minigameActive_ && !player_) Quit();
    if (hitAnimation_)
      ShowResult();
    else
      MoveLight();
  }

 private:
  /// The marks of the tower's scale, as fractions of its height.
  static constexpr float valueSteps[] = {0.0625f, 0.125f, 0.1875f, 0.251f, 0.3255f, 0.401f,
                                         0.467f,  0.534f, 0.604f,  0.663f, 0.726f,  0.781f,
                                         0.832f,  0.879f, 0.918f,  1.0f};

  static float SnapValue(float value) {
    for (float step : valueSteps)
      if (step >= value) return step;
    return 1;
  }

  /// The positions of the machines at which the player has paid for a strike, but hasn't struck
  /// yet. A machine can't store this itself, because it is recreated whenever the blocks around it
  /// change.
  static std::set<std::string>& PaidStrikes() {
    static std::set<std::string> cells;
    return cells;
  }
  std::string CellKey() const { return voxelInfo.GetGlobalIndex(); }

  void Begin() {
    const bool knowsTheGame = player_.HasStayedNearby();
    if (!player_.Take(*animationParent, [this] { Quit(); })) return;
    minigameActive_ = true;
    speed_ = engine::Random::Range(minSpeed, maxSpeed);
    Animate([](engine::Animator& animator) { animator.SetBool("Active", true); });
    if (!knowsTheGame) ShowToast("strength.tester.begin", "Strike when the light is at the top!");
  }

  void MoveLight() {
    currentProgress_ += (isGoingUp_ ? 1 : -1) * speed_ * engine::Clock::Delta();
    if (currentProgress_ >= 1) isGoingUp_ = false;
    if (currentProgress_ <= 0) isGoingUp_ = true;
    ShowLight(std::clamp(currentProgress_, 0.0f, 1.0f));
  }

  void Strike() {
    PaidStrikes().erase(CellKey());
    hitAnimation_ = true;
    // The player can't use the machine again until it has shown the result.
    isUsable = false;
    hitResultTimer_ = -HammerFallTime;
    Animate([](engine::Animator& animator) { animator.SetTrigger("hit"); });
    ShowLight(SnapValue(currentProgress_));
  }

  void ShowResult() {
    const float before = std::exchange(hitResultTimer_, hitResultTimer_ + engine::Clock::Delta());
    const float time = hitResultTimer_, result = SnapValue(currentProgress_);
    if (time < 0) return;
    if (before < 0) Play(Gameplay::Audio::GameSound::HIT_DIRT);
    if (time > AFTER_HIT_RESET_TIME) {
      Reset();
      return Quit();
    }
    ShowBar(result * std::min(1.0f, time / HIT_RESULT_TIME));
    if (time < HIT_RESULT_TIME) return;
    if (!wasRewarded_) PayOut();
    if (Won()) hammerLights->SetActive(int(time / 0.13f) % 2 == 0);
  }

  bool Won() const { return currentProgress_ >= WIN_CONDITION; }

  void PayOut() {
    wasRewarded_ = true;
    ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
    Manager::Get<StatsManager>().MinigameFinished(StatsManager::MinigameType::HAMMERTIME, Won());
    if (!Won()) return ShowToast("strength.tester.low", "Too low! Once more?");
    ShowToast("slotmachine.win", "You've won!");
    Play(Gameplay::Audio::GameSound::DANCE_CHEER);
    Animate([](engine::Animator& animator) { animator.SetBool("WinLight", true); });
    for (int i = 0; i < 3; ++i)
      if (auto resource = CraftingCatalogue::get().RandomResource()) {
        const float side = engine::Random::Range(0, 2) ? 1 : -1;
        Pickups::Drop(ResourcePickup(*resource), Owner().Position() + Owner().Right() * side,
                      vec3(0, 3, 0));
      }
  }

  void Reset() {
    isGoingUp_ = true;
    hitAnimation_ = wasRewarded_ = false;
    speed_ = 0.2f;
    currentProgress_ = 0;
    hammerLights->SetActive(true);
    ShowLight(0);
    ShowBar(0);
  }

  void Quit() {
    minigameActive_ = false;
    if (!hitAnimation_) isUsable = true;
    Animate([](engine::Animator& animator) {
      animator.SetBool("Active", false);
      animator.SetBool("WinLight", false);
    });
    player_.LetGo();
  }

  void ShowLight(float progress) { hammerLights->SetLocalPosition(vec3(0, progress * height, 0)); }
  void ShowBar(float progress) {
    hammerProgress->SetLocalScale(vec3(1, std::max(progress, 0.001f) * height, 1));
  }
  template <class Change>
  void Animate(Change change) {
    if (auto* animator = Owner().Get<engine::Animator>()) change(*animator);
  }
  static void ShowToast(const char* key, const char* english) {
    using Common::Managers::TranslationsManager;
    Manager::Get<ToastManager>().ShowToast(TranslationsManager::GetText(key, english));
  }
  static void Play(Gameplay::Audio::GameSound sound) {
    Gameplay::Audio::MixersManager::Play(sound);
  }

  // The hammer hits this many seconds after the player has struck.
  static constexpr float HammerFallTime = 0.16f;

  AtMachine player_;
  float speed_ = 0, currentProgress_ = 0;
  float hitResultTimer_ = 0;  // seconds since the hammer hit; below 0 while it falls
  bool isGoingUp_ = true;
  bool minigameActive_ = false, hitAnimation_ = false, wasRewarded_ = false;
};
REGISTER_COMPONENT(Hammertime)
