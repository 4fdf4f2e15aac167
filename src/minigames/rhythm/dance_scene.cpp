// The rhythm game in which the player dances with a person on a dance floor.
#include "minigames/rhythm/danceable.h"
#include "minigames/rhythm/hearts.h"
#include "minigames/rhythm/performer.h"
#include "minigames/rhythm/rhythm_sounds.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"
#include "mobs/pets/tame_panel.h"
#include "player/hover/hover_actions_connector.h"
#include "player/player.h"
#include "ports/hospital.h"
#include "ports/quests.h"
#include "voxel/core/engine.h"

using Common::Managers::Manager;
using engine::vec3, engine::Object;
using enum Gameplay::Audio::GameSound;

namespace {
// Turns the events of the rhythm game into dance moves, hearts and sounds. The constructor sets up
// the dance floor and the destructor turns the partner back, so the scene must live as long as the
// dance does.
class DanceScene : public RhythmScene {
 public:
  // Works out the floor once and hands it to the private constructor, whose initialisers need it
  // for the player's place and the camera.
  DanceScene(PlayerGraphic& mob, Pettable* mobPettable)
      : DanceScene(mob, mobPettable, Floor(mob)) {}
  ~DanceScene() override {
    // The partner may have been removed during the dance. The animator's own controller comes back
    // afterwards, when `partner_` is destroyed.
    if (mob_) mob_->Owner().SetRotation(initialRotation_);
    engine::Destroy(ball_.Get());
  }

  GameType GetGameType() const override { return GameType::DANCE; }
  bool CanGoOn() const override { return mob_ && player_; }
  bool UpdateTamePanel(TamePanelController& tamePanel) const override {
    // A partner without a Pettable has nothing to show on the panel, so the result is then false.
    if (pet_) tamePanel.Refresh(*pet_, false);
    return pet_ != nullptr;
  }

  void SetTempo(float speed) override {
    player_.motion.SetTempo(speed);
    partner_.SetTempo(speed);
  }
  void OnBeat(int) override {
    player_.motion.Beat();
    partner_.Beat();
    if (ball_) ball_->GetInChildren<engine::Animator>()->SetTrigger("Bump");
  }
  /// The partner shows each move before the player has to tap it.
  void OnSpawnBlob(int beatType) override {
    partner_.Move(beatType);
    PlayOnBeat(DANCE_GOOD, beatType, 0.5f);
  }
  void OnCorrectHit(int beatType) override {
    player_.motion.Move(beatType);
    partner_.Move(beatType);
    botHeartParticles_.Restart();
    PlayOnBeat(DANCE_GOOD, beatType);
  }
  void OnIncorrectHit(int) override {
    // Only the player plays the failure. The partner goes on dancing, and a Pettable is told of
    // the mistake.
    player_.motion.All("fail");
    PlayOnBeat(DANCE_WRONG);
    if (pet_) pet_->DanceFail();
  }
  // A marker that nobody taps counts as a wrong tap.
  void OnBlobFall(int beatType) override { OnIncorrectHit(beatType); }
  void OnCorrectSequence() override {
    if (pet_) pet_->DanceTame(pet_->Owner(), {0, 1.2f, 0});
    botHeartComboParticles_.Restart();
    PlayOnBeat(DANCE_CHEER);
  }
  void OnSuccessScene() override {
    End("success");
    PlayOnBeat(DANCE_CHEER);
  }
  void OnFailureScene() override { End("failure"); }

 private:
  void End(const char* trigger) {
    player_.motion.All(trigger);
    partner_.All(trigger);
  }
  /// The positions for a dance: player and partner stand side by side in front of the camera.
  struct Floor {
    // For a partner at (0, 0, 0) and a player at (0, 0, 3), `toCamera` is (0, 0, 1), `side` is (1,
    // 0, 0) and `middle` is (0.7, 0.75, 0). The player then dances at (1.4, 0.75, 0), while the
    // partner keeps his place.
    vec3 middle;          // the point between player and partner
    vec3 toCamera, side;  // directions from `middle` to the camera and to the player
    explicit Floor(const PlayerGraphic& mob) {
      const vec3 partner = mob.Owner().Position() + vec3(0, 0.75f, 0);
      toCamera = Player::get()->Owner().Position() - partner;
      // Without the height difference both directions are level, so the dancers don't lean when
      // one stood higher than the other.
      toCamera.y = 0;
      // If the player stands almost exactly above or below the partner, hardly any length is left
      // to normalize, so a fixed direction is used.
      toCamera = length(toCamera) > 0.1f ? normalize(toCamera) : engine::Forward;
      side = cross(engine::Up, toCamera);
      middle = partner + side * 0.7f;
    }
  };
  // The initialisers run before the body, so `initialRotation_` holds the partner's rotation from
  // before the turn below.
  DanceScene(PlayerGraphic& mob, Pettable* mobPettable, const Floor& floor)
      : player_(mob.Owner(), CameraPose(floor),
                {floor.middle + floor.side * 0.7f,
                 engine::LookRotation(floor.toCamera - floor.side * 0.5f)},
                engine::Load<engine::Controller>("rhythm/dance_mob_animator")),
        mob_(mob),
        initialRotation_(mob.Owner().Rotation()),
        pet_(mobPettable),
        botHeartParticles_("rhythm/dance_heart_1", mob.Owner(), 1.6f),
        botHeartComboParticles_("rhythm/dance_heart_combo", mob.Owner(), 1.25f) {
    // Without a performer the partner isn't turned, no ball appears and no quest advances. CanGoOn
    // then returns false.
    if (!player_) return;
    // Adding half of `side` turns the partner about 27 degrees from the camera towards the player,
    // who is turned as far the other way.
    mob.Owner().SetRotation(engine::LookRotation(floor.toCamera + floor.side * 0.5f));
    partner_.Add(mob.animator(), engine::Load<engine::Controller>("rhythm/dance_mob_animator"));
    ball_ = engine::Instantiate("rhythm/dance_disco_ball");
    if (ball_) {
      ball_->MoveToScene(mob.Owner().GetScene());
      ball_->SetPosition(floor.middle + vec3(0, 1.2f, 0));
    }
    // The quest counts a dance when it starts, whatever its result.
    Quests::get().IncreaseQuestOfType(QuestType::DanceXTimes, 1);
  }
  static Performer::Pose CameraPose(const Floor& floor) {
    const vec3 position = FreePosition(floor.middle, floor.toCamera);
    return {position, engine::LookRotation(floor.middle - position)};
  }
  /// Returns the camera's position: up to 3.6 units from `middle` in this direction, but not behind
  /// a block.
  static vec3 FreePosition(vec3 middle, vec3 direction) {
    // The camera moves away in steps of 0.4 units and keeps the last place before a block. If the
    // step at 2.4 hits one, it stays at 2. If the first step at 1.6 does, it stays at 1.2 and
    // level with `middle`, without the extra height of 0.35.
    vec3 position = middle + direction * 1.2f;
    for (float distance = 1.6f; distance <= 3.6f; distance += 0.4f) {
      const vec3 next = middle + direction * distance + vec3(0, 0.35f, 0);
      if (Dunmarl::Engine::PositionToVoxelInfo(next).GetVoxel()) break;
      position = next;
    }
    return position;
  }

  Performer player_;
  engine::Ref<Object> ball_;
  engine::Ref<PlayerGraphic> mob_;
  engine::quat initialRotation_ = engine::NoTurn;  // the partner's rotation before the dance
  // Null if the partner has no Pettable. The dance then works without taming.
  engine::Ref<Pettable> pet_;
  // The first bursts at each correct tap, the second at each completed sequence.
  Hearts botHeartParticles_, botHeartComboParticles_;
  Dancers partner_;
};

/// Offers a dance when the player aims at a dancing person.
class DanceHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    if (!AtMachine::CanTake()) return;
    // An ill person isn't offered a dance, even while dancing.
    const auto found = FindTarget<Danceable>(aim, CreatureRange, [](const Danceable& dancer) {
      return dancer.isDancing() && !Hospital::get().IsIll(dancer.Owner());
    });
    // Kept for OnDance, which runs later as the button's callback. It becomes null when the search
    // finds nobody.
    partner_ = found.thing;
    if (partner_)
      hoverContext.EnableUseAction(ButtonAction::Of<&DanceHoverAction::OnDance>(*this),
                                   found.attention);
  }

 private:
  void OnDance() {
    // The partner may have vanished since the offer, and either figure may be missing. The scene
    // needs both, so otherwise the tap does nothing.
    auto* graphic = partner_ ? partner_->Owner().GetInChildren<PlayerGraphic>() : nullptr;
    if (!Player::Figure() || !graphic) return;
    auto start = std::make_shared<States::RhythmicMinigameStateStartParameter>();
    // The start parameter shares ownership of the scene with the state that is pushed.
    start->graphicScene = std::make_shared<DanceScene>(*graphic, partner_->Owner().Get<Pettable>());
    Manager::Get<Common::Managers::StateMachineManager>().PushState<States::RhythmicMinigameState>(
        start);
  }

  engine::Ref<Danceable> partner_;
};
const HoverActionKind<DanceHoverAction> dancing{HoverActionType::TALK_MOBS};
}  // namespace
