// Tests of the rhythm minigames: the rules with simulated beats, and the screen in a world.
#include <set>
#include <span>

#include "common/scene/camera_handle.h"
#include "engine/graphics/particles.h"
#include "engine/sound/device.h"
#include "interactive/interactive_object.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"
#include "mobs/human_mob.h"
#include "mobs/pets/pettable.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "screens/play/gameplay_state_connector.h"
#include "tests/worlds/play.h"

namespace {
using engine::vec3;

// Finds the state in the loaded game and returns a reference into it, so the rule tests play the
// game's own difficulties. A world has to exist first, which is why these tests use the fixture
// `Rhythm`.
const std::vector<SequencesList>& Difficulties() {
  return Common::Managers::Manager::Get<Common::Managers::StateMachineManager>()
      .Owner()
      .GetInChildren<States::RhythmicMinigameState>(engine::Search::All)
      ->sequencesPerDifficulty;
}

// Tallies the callbacks of a game. The game gets a plain pointer to it, so it is declared before
// the game and outlives it.
struct Counter : RhythmReactor {
  int hits = 0, misses = 0, fallen = 0, sequences = 0;
  void OnCorrectHit(int) override { ++hits; }
  void OnIncorrectHit(int) override { ++misses; }
  void OnBlobFall(int) override { ++fallen; }
  void OnCorrectSequence() override { ++sequences; }
};

/// Plays the game to its end with `frames` frames per beat, and taps whenever `taps` returns true.
template <class Taps>
RhythmGame::Stage PlayThrough(RhythmGame& game, int frames, Taps taps) {
  double beats = 0, seconds = 0;
  // The limit ends a game that is neither won nor lost. The function then returns `Plays`, and the
  // test fails instead of hanging.
  for (int i = 0; i < 200000 && game.stage() == RhythmGame::Stage::Plays; ++i) {
    // Beats stand still while the game waits for a tap, but seconds go on. With 30 frames per beat
    // and a tempo of 2, a frame adds 1/30 beat and 1/60 second.
    if (!game.WaitsForTap()) beats += 1.0 / frames;
    seconds += 1.0 / frames / game.difficulty().tempo;
    game.Pass(beats);
    if (taps(game)) game.TryToTap(seconds);
  }
  return game.stage();
}
// Positions shrink towards the ring, so this is true from just before the anchor onwards. The
// margin of 0.02 allows a tap slightly early.
bool IsInTheRing(const RhythmGame& game) {
  return !game.blobs().empty() && game.blobs()[0].position < RhythmGame::PERFECT_TAP_ANCHOR + 0.02f;
}

/// Returns the offset in samples, up to `maxLag`, at which the two recordings match best.
int Lag(std::span<const float> first, std::span<const float> second, int maxLag) {
  int best = 0;
  double minDifference = INFINITY;
  for (int lag = -maxLag; lag <= maxLag; ++lag) {
    double difference = 0;
    // Leaving out `maxLag` samples at both ends keeps `i + lag` inside the recording for each lag.
    // Adding on the left side avoids an unsigned subtraction that could wrap around.
    for (std::size_t i = maxLag; i + maxLag < first.size(); ++i)
      difference += std::abs(first[i + lag] - second[i]);
    if (difference < minDifference) minDifference = difference, best = lag;
  }
  return best;
}

struct Beat : EngineTest {};

// Compares half a second of sound at beat 4 with the same place 37 * 16 = 592 beats later, which
// is 296 seconds at a tempo of 2. This relies on the music repeating after 16 beats.
TEST_F(Beat, StaysInSyncWithTheMusicForFiveMinutes) {
  constexpr int Rate = 48000;  // the music file's sample rate, so that nothing is resampled
  constexpr int Rounds = 37;
  constexpr double Frame = 0.02, Tempo = 2, Beats = 16;
  engine::Resources::MountContent();
  engine::SoundDevice::OpenRecorder(Rate);
  RhythmController controller;
  controller.SetTempoAndClip(Tempo, engine::Load<engine::Sound>("Audio/rhythm_middle"));
  controller.Play();
  std::vector<float> heard;
  auto playUntil = [&](double beats) {
    // The tolerance absorbs rounding. A frame is 0.04 beats, so 4 beats take 100 frames, and one
    // frame too many would shift the recording by 960 samples.
    while (controller.CalculateBeatsPassed() < beats - 0.001) {
      engine::Loop::Frame(Frame);
      engine::SoundDevice::FinishBackground();
      const auto samples = engine::SoundDevice::Record(Frame);
      // Keeps one of two interleaved channels, so that `Rate` values make up one second.
      for (std::size_t i = 0; i < samples.size(); i += 2) heard.push_back(samples[i]);
      controller.Update();
    }
    return std::vector(heard.end() - Rate / 2, heard.end());
  };
  // The two calls run in this order and continue the same recording. The first already has two
  // seconds of sound, more than the half second that is copied.
  const auto first = playUntil(4), last = playUntil(4 + Rounds * Beats);
  // Silent recordings match equally well at any lag, so the comparison below needs audible sound.
  ASSERT_GT(std::ranges::max(first), 0.01f);
  // Searches 2400 samples (50 ms) in both directions and accepts less than 48 (1 ms).
  EXPECT_LT(std::abs(Lag(first, last, Rate / 20)), Rate * 0.001);
}

struct Rhythm : Play::GameTest {};

// At 10 frames per beat the game moves in steps of 0.1 beat, at 72 in much finer ones. Neither may
// cause a miss or a fallen marker, so all 5 hit points remain.
TEST_F(Rhythm, HittingEveryMarkerWinsAtAnyFrameRate) {
  for (int frames : {10, 30, 72}) {
    Counter counter;
    RhythmGame game(Difficulties(), 5);
    game.reactors = {&counter};
    EXPECT_EQ(PlayThrough(game, frames, IsInTheRing), RhythmGame::Stage::Won) << frames;
    EXPECT_EQ(counter.misses + counter.fallen, 0) << frames;
    EXPECT_GT(counter.sequences, 6);
    EXPECT_EQ(game.hp(), 5);
  }
}

TEST_F(Rhythm, MissingMarkersOrTappingConstantlyLoses) {
  Counter counter;
  RhythmGame game(Difficulties(), 5);
  game.reactors = {&counter};
  // Taps correctly until the first sequence is complete and then stops. The counter is captured by
  // reference, so the change is seen in the same run.
  auto once = [&](const RhythmGame& now) { return counter.sequences == 0 && IsInTheRing(now); };
  EXPECT_EQ(PlayThrough(game, 30, once), RhythmGame::Stage::Lost);
  // Each fallen marker costs one of the 5 hit points.
  EXPECT_EQ(counter.fallen, 5);

  RhythmGame hasty(Difficulties(), 5);
  EXPECT_EQ(PlayThrough(hasty, 30, [](auto&) { return true; }), RhythmGame::Stage::Lost);
}

TEST_F(Rhythm, FirstMarkerStopsInTheRingUntilThePlayerTaps) {
  RhythmGame game(Difficulties(), 5);
  double beats = 0;
  // Stops at the first wait, or after 40 beats if there is none, which the assertion then reports.
  for (; beats < 40 && !game.WaitsForTap(); beats += 0.05) game.Pass(beats);
  ASSERT_TRUE(game.WaitsForTap());
  game.Pass(beats + 1);
  // Compares exactly, because a waiting marker has to be held at the anchor and not merely near
  // it.
  EXPECT_EQ(game.blobs()[0].position, RhythmGame::PERFECT_TAP_ANCHOR)
      << "the marker stays even if a frame is late";
  EXPECT_EQ(game.TryToTap(100), RhythmGame::TapEffect::TAP_CORRECT);
  EXPECT_EQ(game.TryToTap(100.1), RhythmGame::TapEffect::TAP_NO_EFFECT) << "pressed twice";
}

/// The player stands on a stone floor, and Set places a block in front of him.
struct Stage : Rhythm {
  Stage() {
    // Keeps the player well above the floor while its blocks are placed, then sets him down on it.
    Player::get()->SetDown({0, 60, 0});
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, 5);
    Player::get()->SetDown({0, 41, 0});
    Play::Pass(0.5);
  }
  // Returns the object that belongs to the placed block, or null if none is within 1 of its
  // position. The short pass gives the world time to create it.
  static InteractiveObject* Set(int block) {
    Play::Put(0, 41, 4, block);
    Play::Pass(0.2);
    for (auto* object : engine::FindAll<InteractiveObject>())
      if (distance(object->Owner().Position(), vec3(0, 41, 4)) < 1) return object;
    return nullptr;
  }
};

// Repeats entering and leaving three times, so that anything left over from one visit shows up in
// the next. Controllers and parent are compared with those noted before the first visit.
TEST_F(Stage, LeavingTheStageRestoresTheAnimationsOfPlayerAndListeners) {
  constexpr int GuitarStage = 572;
  InteractiveObject* stage = Set(GuitarStage);
  ASSERT_TRUE(stage);
  const vec3 before = stage->Owner().ToWorld({0, 0, 4});
  auto& person = *engine::Instantiate("mobs/Person/Person")->Get<HumanMob>();
  person.Owner().SetPosition(before);
  const PlayerGraphic* body = Player::Figure();
  const auto* home = body->graphicRepresentation->Parent();
  const auto motion = body->animator()->controller;
  const auto listeners = person.Owner().GetInChildren<PlayerGraphic>()->animator()->controller;
  for (int time = 0; time < 3; ++time) {
    stage->OnUse();
    stage->OnUse();  // pressed twice
    Play::Pass(1);
    EXPECT_EQ(Play::Do("screen"), "States.RhythmicMinigameState");
    EXPECT_NE(body->animator()->controller, motion);
    Play::Do("press returnButton");
    Play::Pass(0.5);
    EXPECT_TRUE(States::IsPlaying());
    EXPECT_EQ(body->graphicRepresentation->Parent(), home);
    EXPECT_EQ(body->animator()->controller, motion);
    EXPECT_EQ(person.Owner().GetInChildren<PlayerGraphic>()->animator()->controller, listeners);
    EXPECT_FALSE(Player::get()->Carrier());
  }
}

TEST_F(Stage, MarkersShowHitsAndMissesAndPeopleWhoHearTheMusicShowHearts) {
  constexpr int GuitarStage = 572;
  InteractiveObject* stage = Set(GuitarStage);
  ASSERT_TRUE(stage);
  engine::Object& person = *engine::Instantiate("mobs/Person/Person");
  person.SetPosition(stage->Owner().ToWorld({0, 0, 3}));
  stage->OnUse();
  Play::Pass(0.2);
  const auto& view = *engine::FindFirst<States::RhythmicMinigameStateConnector>();
  // A `Ref` can still be tested after its target is destroyed, which the last expectation needs.
  const engine::Ref hearts = *person.Find("dance_heart_combo")->Get<engine::ParticleSystem>();
  std::set<std::string> motions;
  bool heartsSeen = false;
  for (int i = 0; i < 600 && !motions.contains("Wrong"); ++i) {
    // The `beat` command drives the game until hearts appear. After that only time passes and
    // nobody taps, so markers are missed and "Wrong" ends the loop.
    if (heartsSeen)
      Play::Pass(0.1);
    else
      Play::Do("beat 0.1");
    heartsSeen |= !hearts->Stopped();
    for (auto* marker : view.lane->GetAllInChildren<engine::Animator>())
      motions.insert(marker->StateName());
    // The prefix keeps the speaker's states apart from those of the markers in the same set.
    motions.insert("speaker " + view.speaker->StateName());
  }
  EXPECT_TRUE(heartsSeen);
  for (const char* motion : {"Bump", "Correct", "Wrong", "speaker Bump"})
    EXPECT_TRUE(motions.contains(motion)) << motion;
  Play::Do("press returnButton");
  Play::Pass(0.5);
  EXPECT_FALSE(hearts);
}

TEST_F(Stage, DanceScreenShowsThePartnersTrustInThePlayerWithoutButtons) {
  engine::Object& hudPanel = *States::GameplayStateConnector::Current()->Owner().Find("tamePanel");
  constexpr int DanceFloor = 571;
  Set(DanceFloor);
  engine::Object& partner = *engine::Instantiate("mobs/Person/Person");
  partner.SetPosition({0, 40.6f, 4});
  Player::get()->SetDown({0, 41, 2}, 0);
  Play::Pass(1);
  Play::Do("hold E 0.1");
  Play::Pass(0.2);
  ASSERT_EQ(Play::Do("screen"), "States.RhythmicMinigameState");
  auto& view = *engine::FindFirst<States::RhythmicMinigameStateConnector>();
  // Gives the screen its own copy of the HUD's panel, as a child of the view.
  view.tamePanel = engine::Instantiate(hudPanel, &view.Owner()).Get<TamePanelController>();
  Play::Do("beat 15");
  Play::Pass(0.02);
  const Pettable& trust = *partner.Get<Pettable>();
  // With no trust at all, the comparison of the fill amount below would hold for an empty bar too.
  ASSERT_GT(trust.tameValue(), 0);
  EXPECT_TRUE(view.tamePanel->Owner().Active());
  EXPECT_FLOAT_EQ(view.tamePanel->tameProgress->fillAmount, trust.tameValue() / trust.tameMaxValue);
  EXPECT_FALSE(view.tamePanel->tameButton->Owner().Active());
}

TEST_F(Stage, PeopleWhoHearThePlayersMusicTrustHimButAreNotTamed) {
  constexpr int GuitarStage = 572;
  InteractiveObject* stage = Set(GuitarStage);
  ASSERT_TRUE(stage);
  engine::Object& listener = *engine::Instantiate("mobs/Person/Person");
  listener.SetPosition(stage->Owner().ToWorld({0, 0, 4}));
  stage->OnUse();
  Play::Pass(1);
  Play::Do("beat 25");
  const auto hearts = listener.GetAllInChildren<engine::ParticleSystem>();
  EXPECT_TRUE(std::ranges::any_of(hearts, [](auto* particles) {
    return particles->Owner().Name() == "hearts" && !particles->Particles().empty();
  }));
  const Pettable& trust = *listener.Get<Pettable>();
  EXPECT_EQ(trust.tameValue(), trust.tameMaxValue);
  Play::Do("press returnButton");
  // Leaves time after the music for a taming to happen, since the last expectation is that none
  // does.
  Play::Pass(4);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_FALSE(trust.tamed());
}

TEST_F(Stage, CameraIsBehindTheStageOnlyIfPeopleListenAndNoWallIsInTheWay) {
  constexpr int DrumStage = 574;
  InteractiveObject* stage = Set(DrumStage);
  ASSERT_TRUE(stage);
  // Captures the pointer by reference because `stage` is assigned again below. Each call also
  // leaves the screen, so the next one starts from normal play.
  auto isSeenFromBehind = [&stage] {
    stage->OnUse();
    Play::Pass(0.2);
    const vec3 eyes = stage->Owner().ToLocal(CameraHandle::Main()->Owner().Position());
    Play::Do("press returnButton");
    Play::Pass(0.5);
    // In the stage's own coordinates the listeners are at positive z, so a negative z is behind
    // it.
    return eyes.z < 0;
  };
  EXPECT_FALSE(isSeenFromBehind()) << "nobody listens";
  engine::Instantiate("mobs/Person/Person")->SetPosition(stage->Owner().ToWorld({0, 0, 3}));
  EXPECT_TRUE(isSeenFromBehind());
  // Converts the place one unit behind the stage into a block coordinate, whichever way the stage
  // faces.
  const int behind = int(std::round(stage->Owner().ToWorld({0, 0, -1}).z));
  for (int x = -4; x <= 4; ++x)
    for (int y = 41; y < 45; ++y) Play::Put(x, y, behind, 5);
  stage = Set(DrumStage);
  EXPECT_FALSE(isSeenFromBehind()) << "a wall is behind it";
}
}  // namespace
