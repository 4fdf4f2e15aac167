/*
 * Stages a concert in which nearby people dance along and gain trust as the player hits markers.
 * OnUse builds a ShowScene and passes it to the rhythm minigame state, whose game then calls the
 * scene on each beat, tap and miss. The scene takes the player through a Performer, gathers its
 * audience once at the start, and keeps references to these people so that later events can reach
 * them. The camera is controlled by a target pose that beat events replace and Update approaches
 * smoothly.
 */
#include <deque>
#include <span>

#include "combat/strike.h"
#include "common/core/collections.h"
#include "engine/bodies/physics.h"
#include "interactive/interactive_object.h"
#include "minigames/rhythm/hearts.h"
#include "minigames/rhythm/performer.h"
#include "minigames/rhythm/rhythm_sounds.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"
#include "mobs/pets/pettable.h"
#include "player/player.h"
#include "ports/quests.h"

using Common::Managers::Manager;
using engine::vec3, engine::Object;
using enum Gameplay::Audio::GameSound;

/// An instrument on a stage. People in front of the stage listen, and their trust in the player
/// grows with each marker that he hits.
class PlayInstrument : public InteractiveObject {
 public:
  static constexpr std::size_t MAX_GATHERED_MOBS = 12;
  struct InstrumentConfig {
    std::shared_ptr<engine::Template> instrument;
    std::string boneName;  // the bone of the player's figure that holds the instrument
    DESCRIBE(InstrumentConfig, void, instrument, boneName)
  };

  std::vector<engine::Ref<Object>> gosToHideInGame;
  // The sounds of the instrument, one for each beat type.
  std::vector<std::shared_ptr<engine::Sound>> successClips;
  // The radius limits the sideways and vertical offset, and the distance limits how far in front
  // of the stage a person may be.
  float gatherMobsRadius = 10, gatherMobsDistance = 50;
  std::shared_ptr<engine::Controller> controller;  // the player's animations
  std::vector<InstrumentConfig> instrumentConfigs;
  engine::Ref<Object> humanPivot;  // the position of the player's figure on the stage
  DESCRIBE(PlayInstrument, InteractiveObject, gosToHideInGame, successClips, gatherMobsRadius,
           gatherMobsDistance, controller, instrumentConfigs, humanPivot)
  REQUIRED(successClips, controller, humanPivot)

  void OnUse() override;

  // Returns at most MAX_GATHERED_MOBS people inside a box in front of the stage, the nearest
  // first. People who implement IFighting are left out.
  std::vector<HumanMob*> Listeners() const {
    std::vector<HumanMob*> listeners;
    const Object& stage = Owner();
    for (HumanMob* person : engine::FindAll<HumanMob>()) {
      // Undoing the stage's rotation gives the offset along the stage's own axes, so the box turns
      // with the stage. With the default limits, a person 30 ahead and 8 to the side is inside,
      // but one 12 to the side isn't.
      const vec3 offset =
          glm::inverse(stage.Rotation()) * (person->Owner().Position() - stage.Position());
      if (offset.z > 0 && offset.z < gatherMobsDistance && std::abs(offset.x) < gatherMobsRadius &&
          std::abs(offset.y) < gatherMobsRadius && !dynamic_cast<IFighting*>(person))
        listeners.push_back(person);
    }
    std::ranges::sort(listeners, {}, [&](const HumanMob* person) {
      return distance(person->Owner().Position(), stage.Position());
    });
    // Sorting must come first, so that the cut drops the people farthest away.
    if (listeners.size() > MAX_GATHERED_MOBS) listeners.resize(MAX_GATHERED_MOBS);
    return listeners;
  }
};
REGISTER_COMPONENT(PlayInstrument)

namespace {
/// A camera position and the point that it looks at, both relative to the stage's `humanPivot`.
struct CameraConfig {
  vec3 posOffset, lookAtOffset;
};
constexpr CameraConfig cameraConfigsOnPlayer[] = {{{-2, 1.6f, 2.6f}, {0, 0.1f, 0}},
                                                  {{0.89f, 1, 2.9f}, {0, 0.1f, 0}},
                                                  {{-0.89f, 1, 2.9f}, {0, 0.1f, 0}}};
// These cameras stand at negative z, behind the figure, and look past it towards positive z.
constexpr CameraConfig cameraConfigsOnMobs[] = {{{0, 1.9f, -2.6f}, {0, 0.5f, 1}},
                                                {{1.7f, 1.9f, -3.2f}, {0, 0.5f, 3.15f}},
                                                {{-1.7f, 1.9f, -3.2f}, {0, 0.5f, 3.15f}}};

class ShowScene : public RhythmScene {
 public:
  // The order of the members matters here: choosing the camera pose reads stage_, and the
  // performer then starts its eyes at camera_.
  explicit ShowScene(PlayInstrument& stage)
      : stage_(stage),
        camera_(RandomCameraOnMobs()),
        player_(stage.Owner(), camera_,
                {stage.humanPivot->Position(), stage.humanPivot->Rotation()}, stage.controller) {
    // If the player couldn't be taken, nothing else is set up, and CanGoOn makes the minigame's
    // screen close.
    if (!player_) return;
    PlayerGraphic* body = Player::Figure();
    for (const auto& [instrument, boneName] : stage.instrumentConfigs)
      if (Object* bone = body->graphicRepresentation->Find(boneName))
        instruments_.emplace_back(engine::Instantiate(*instrument, bone));
    for (auto& hidden : stage.gosToHideInGame) hidden->SetActive(false);
    for (HumanMob* person : stage.Listeners()) {
      auto* figure = person->Owner().GetInChildren<PlayerGraphic>();
      if (!figure) continue;
      vec3 direction = stage.Owner().Position() - person->Owner().Position();
      // Dropping the height keeps people upright when the stage is above or below them. Someone
      // almost exactly at the stage's position keeps the old rotation, as there is no usable
      // direction.
      direction.y = 0;
      if (length(direction) > 0.1f) person->Owner().SetRotation(engine::LookRotation(direction));
      // The upper bound is exclusive, so each person gets one of the variants 1 to 3.
      const auto motion =
          engine::Join("rhythm/show_crowV", engine::Random::Range(1, 4), "_animator");
      crowd_.Add(figure->animator(), engine::Load<engine::Controller>(motion));
      botHeartComboParticles_.emplace_back("rhythm/dance_heart_combo", person->Owner(), 1.0f, 0.4f);
      mobs_.emplace_back(*person);
    }
  }
  // This body runs before the members are destroyed, so the instruments go while the figure is
  // still on the stage. The Performer member then gives the player back.
  ~ShowScene() override {
    for (auto& instrument : instruments_) engine::Destroy(instrument.Get());
    if (stage_)
      for (auto& hidden : stage_->gosToHideInGame)
        if (hidden) hidden->SetActive(true);
  }

  GameType GetGameType() const override { return GameType::INSTRUMENTS; }
  bool CanGoOn() const override { return stage_ && player_; }

  void SetTempo(float speed) override {
    player_.motion.SetTempo(speed);
    crowd_.SetTempo(speed);
  }
  // The index counts through a whole sequence, including the beats in which its markers arrive.
  // For an eight-beat pattern it runs from 0 to 15: markers spawn on 0 to 7, the player is shown
  // from 8 on, and 15 turns the camera back to the listeners. The silent beats only reach 7 and
  // cause no cut.
  void OnBeat(int beatIndex) override {
    player_.motion.Beat();
    crowd_.Beat();
    if (beatIndex == 8) camera_ = RandomCameraOnPlayer();
    if (beatIndex == 15) camera_ = RandomCameraOnMobs();
  }
  // The crowd performs the move when the marker appears, ahead of the player, who performs it on
  // the hit.
  void OnSpawnBlob(int beatType) override {
    crowd_.Move(beatType);
    PlayOnBeat(DANCE_GOOD, beatType, 0.5f);
  }
  void OnCorrectHit(int beatType) override {
    player_.motion.Move(beatType);
    crowd_.Move(beatType);
    const auto& clips = stage_->successClips;
    // The remainder keeps the index valid for short lists: with three clips, beat type 4 plays
    // clip 1.
    PlayOnBeat(clips[std::size_t(beatType) % clips.size()], beatType);
    RaiseTrust();
  }
  void OnIncorrectHit(int) override {
    player_.motion.All("fail");
    crowd_.All("fail");
    ForEachPet([](Pettable& pet) { pet.DanceFail(); });
    PlayOnBeat(DANCE_WRONG);
  }
  void OnBlobFall(int beatType) override { OnIncorrectHit(beatType); }
  // The last hit of the sequence has already raised the trust in OnCorrectHit, so a flawless
  // sequence raises it once more.
  void OnCorrectSequence() override {
    RaiseTrust();
    for (Hearts& hearts : botHeartComboParticles_) hearts.Restart();
    PlayOnBeat(DANCE_CHEER);
  }
  void OnSuccessScene() override {
    player_.motion.All("success");
    crowd_.All("success");
    camera_ = RandomCameraOnPlayer();
    PlayOnBeat(DANCE_CHEER);
  }
  void OnFailureScene() override {
    player_.motion.All("failure");
    crowd_.All("failure");
  }

  void Update() override {
    // The exponential makes the motion independent of the frame rate. At 60 frames a second each
    // frame covers about 12% of the remaining way, and after a quarter of a second about 86% is
    // covered at any rate.
    const float blend = 1 - std::exp(-8 * engine::Clock::UnscaledDelta());
    Object& eyes = player_.Eyes();
    eyes.SetPosition(mix(eyes.Position(), camera_.position, blend));
    eyes.SetRotation(slerp(eyes.Rotation(), camera_.rotation, blend));
  }

 private:
  void RaiseTrust() {
    ForEachPet([](Pettable& pet) { pet.DanceTame(pet.Owner(), {0, 1.2f, 0}); });
  }
  /// Returns a random camera pose behind the player that shows the listeners, or one that shows the
  /// player if there are no listeners nearby.
  Performer::Pose RandomCameraOnMobs() const {
    // Falls back to the player's cameras when all poses behind him are blocked, too.
    const auto open = OpenPoses(cameraConfigsOnMobs);
    return SeesListeners() && !open.empty() ? GetRandomItem(open) : RandomCameraOnPlayer();
  }
  Performer::Pose RandomCameraOnPlayer() const {
    const auto open = OpenPoses(cameraConfigsOnPlayer);
    // When every pose is blocked, the first one is used anyway, so there is always a pose to
    // return.
    return open.empty() ? PoseOf(cameraConfigsOnPlayer[0]) : GetRandomItem(open);
  }
  bool SeesListeners() const {
    // The camera shows the listeners only if one is less than this many units from the stage.
    constexpr float MaxDistance = 20;
    const auto listeners = stage_->Listeners();  // sorted by distance
    return !listeners.empty() &&
           distance(listeners[0]->Owner().Position(), stage_->Owner().Position()) < MaxDistance;
  }
  /// Returns the camera poses from which the player isn't hidden by terrain, vehicles or creatures.
  std::vector<Performer::Pose> OpenPoses(std::span<const CameraConfig> configs) const {
    using namespace engine;
    std::vector<Performer::Pose> open;
    constexpr LayerMask Obstacles = Layer::Mask(Layer::Terrain) |
                                    Layer::Mask(Layer::ChunkExtensions) |
                                    Layer::Mask(Layer::Vehicle) | Layer::Mask(Layer::Mobs);
    // The ray starts half a unit above the pivot and ends at the camera, so obstacles beyond the
    // camera don't count.
    const vec3 head = stage_->humanPivot->Position() + 0.5f * Up;
    for (const CameraConfig& config : configs) {
      const Performer::Pose pose = PoseOf(config);
      const vec3 toCamera = pose.position - head;
      if (!Physics::Ray(head, toCamera, length(toCamera),
                        {Obstacles, Triggers::Ignored, &stage_->Owner()}))
        open.push_back(pose);
    }
    return open;
  }
  // Both offsets go through the pivot's transform, so position and view direction follow the
  // stage's placement and rotation.
  Performer::Pose PoseOf(const CameraConfig& config) const {
    const Object& pivot = *stage_->humanPivot;
    const vec3 position = pivot.ToWorld(config.posOffset);
    return {position, engine::LookRotation(pivot.ToWorld(config.lookAtOffset) - position)};
  }
  template <class Call>
  void ForEachPet(Call call) {
    // Skips people who have disappeared since the show began and those without a Pettable.
    for (auto& person : mobs_)
      if (auto* pet = person ? person->Owner().Get<Pettable>() : nullptr) call(*pet);
  }

  engine::Ref<PlayInstrument> stage_;
  Performer::Pose camera_;  // the pose that the camera moves to
  Performer player_;
  std::vector<engine::Ref<Object>> instruments_;
  // References rather than plain pointers, because a listener can be destroyed during the show.
  std::vector<engine::Ref<HumanMob>> mobs_;
  // The effects that show hearts at the listeners, one for each listener.
  std::deque<Hearts> botHeartComboParticles_;
  Dancers crowd_;
};
}  // namespace

void PlayInstrument::OnUse() {
  // The scene's constructor needs the player's figure, so both checks come before it. They also
  // keep a refused start from counting for the quest.
  if (!AtMachine::CanTake() || !Player::Figure()) return;
  Quests::get().IncreaseQuestOfType(QuestType::PlayInstrumentXTimes, 1);
  auto start = std::make_shared<States::RhythmicMinigameStateStartParameter>();
  start->graphicScene = std::make_shared<ShowScene>(*this);
  Manager::Get<Common::Managers::StateMachineManager>().PushState<States::RhythmicMinigameState>(
      start);
}
