/*
 * Runs the screen of a rhythm game and connects the music, the rules and the 3D scene. In each
 * frame the audio position gives the beat count, the beat count advances the game, and the game
 * calls back into the scene and this screen. These callbacks mostly store times, from which
 * UpdateState derives short fading effects. When the game ends, the result stays visible for a few
 * seconds before the state is popped, and FinishState releases the scene.
 */
#include "minigames/rhythm/rhythmic_minigame_state.h"

#include "common/scene/camera_handle.h"
#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "engine/core/utf.h"
#include "framework/audio/music_manager.h"
#include "framework/config/translations_manager.h"
#include "player/progress/progress_counter.h"

namespace States {

REGISTER_COMPONENT(RhythmicMinigameStateConnector)
REGISTER_COMPONENT(RhythmicMinigameState)

namespace Clock = engine::Clock;
using Common::Managers::Manager;
using engine::Color, engine::vec2, engine::vec3;

namespace {
constexpr Color Calm{1, 1, 1, 1}, Hit{0.45f, 0.95f, 0.4f, 1}, Miss{1, 0.35f, 0.3f, 1};

/// Returns a value that falls from 1 to 0 within `length` seconds after the time `since`.
float FadeOut(double since, float length) {
  // With a length of 0.2, the value is 0.75 after 0.05 seconds and stays 0 after 0.2.
  return std::max(0.0f, 1 - float(Clock::UnscaledTime() - since) / length);
}
}  // namespace

void RhythmicMinigameState::StartState(const StartParameterPtr& parameter) {
  PellmorScreen::StartState(parameter);
  const auto* start = dynamic_cast<RhythmicMinigameStateStartParameter*>(parameter.get());
  graphicScene_ = start ? start->graphicScene : nullptr;
  connector()->returnButton->clicked.Add(*this, [this] { OnReturn(); });
  if (!graphicScene_) return OnReturn();
  // Zero in returnsAt_ means that the game is still running; End replaces it with the time to
  // close.
  returnsAt_ = judgedAt_ = fovBumpedAt_ = beatAt_ = 0;
  held_ = true;  // the key that opened this screen may still be down
  markers_.clear();
  rhythmController_.emplace();
  // The number of heart objects in the panel decides the number of lives.
  const int lives = connector()->hpParent->ChildCount();
  game_.emplace(sequencesPerDifficulty, lives);
  // The scene comes first, so it handles each event before the screen does.
  game_->reactors = {graphicScene_.get(), this};
  // Starts the first difficulty, which sends its tempo to the scene, without announcing a beat
  // yet.
  game_->Pass(0);
  const auto& first = sequencesPerDifficulty.at(0);
  // The first song must be queued here, because SetTempo queues songs only for later difficulties.
  rhythmController_->SetTempoAndClip(first.tempo, first.musicClip);
  rhythmController_->Play();
  SetTempo(first.tempo / 2);
  Manager::Get<Gameplay::Audio::MusicManager>().Stop();
}

void RhythmicMinigameState::FinishState() {
  if (graphicScene_) ProgressCounter::get()->Increment(Countables::MINIGAMES_PLAYED);
  Manager::Get<Gameplay::Audio::MusicManager>().Play();
  lens_.End();
  // The game holds plain pointers to its reactors, so it goes before the scene is released.
  game_.reset();
  rhythmController_.reset();
  graphicScene_ = nullptr;
  PellmorScreen::FinishState();
}

void RhythmicMinigameState::OnReturn() {
  Manager::Get<Common::Managers::StateMachineManager>().PopState();
}

void RhythmicMinigameState::UpdateState() {
  PellmorScreen::UpdateState();
  if (!game_ || !graphicScene_) return;
  // Must come before anything that calls the scene, whose callbacks rely on the stage or gallery
  // still being there.
  if (!graphicScene_->CanGoOn()) return OnReturn();
  const bool holds = connector()->tapButton->pressed();
  // True only in the frame in which the button goes down; holding it doesn't tap again.
  const bool tapped = holds && !std::exchange(held_, holds);
  held_ = holds;
  if (returnsAt_ == 0) {
    rhythmController_->Update();
    // The game moves its markers before the tap is judged, so the tap is compared with the current
    // music position.
    game_->Pass(rhythmController_->CalculateBeatsPassed());
    if (tapped) game_->TryToTap(Clock::UnscaledTime());
    // Pausing the music also stops the beat count, so the tutorial's marker waits. A tap clears
    // the condition, and the music goes on in the same frame.
    if (game_->WaitsForTap())
      rhythmController_->Pause();
    else if (game_->stage() == RhythmGame::Stage::Plays)
      rhythmController_->Play();
  } else if (Clock::UnscaledTime() > returnsAt_) {
    return OnReturn();
  }
  graphicScene_->Update();

  auto& view = *connector();
  if (view.tamePanel)
    view.tamePanel->Owner().SetActive(graphicScene_->UpdateTamePanel(*view.tamePanel));
  view.helpInfoPanel->SetActive(game_->WaitsForTap());
  view.getReadyText->Owner().SetActive(returnsAt_ > 0 || game_->getsReady());
  view.getReadyText->Owner().SetLocalScale(vec3(1 + 0.15f * FadeOut(beatAt_, 0.3f)));
  for (int i = 0; i < view.hpParent->ChildCount(); ++i)
    view.hpParent->Child(i).SetActive(i < game_->hp());
  view.levelProgress->fillAmount =
      std::min(1.0f, game_->levelProgress() / float(game_->difficulty().progressToFinish));
  const float bump = FadeOut(judgedAt_, 0.25f);
  view.circleBorder->Owner().SetLocalScale(vec3(1 + 0.25f * bump + 0.06f * FadeOut(beatAt_, 0.2f)));
  // The ring keeps the colour of the last judgement until its bump has faded out.
  if (bump == 0) view.circle->color = Calm;
  // With each new marker and each correct tap, the camera's field of view becomes narrower by one
  // degree for a moment.
  constexpr float ZoomIn = -1;
  if (engine::Camera* camera = CameraHandle::Main())
    lens_.Widen(*camera, ZoomIn * FadeOut(fovBumpedAt_, 0.2f));
  ShowBlobs();
}

// Markers and blobs are matched by index. Both lists grow at the back and shrink at the front, so
// each blob that the game removes must also remove one marker here.
void RhythmicMinigameState::ShowBlobs() {
  for (std::size_t i = 0; i < markers_.size(); ++i) {
    const float position = game_->blobs()[i].position;
    markers_[i]->anchor = {{position, 0.5f}, {position, 0.5f}};
    // Markers swell near the ring: the scale is 1.35 at the perfect position, 1.15 at a distance
    // of 0.15, and 0.95 from 0.3 on.
    const float closeness =
        std::max(0.0f, 1 - std::abs(RhythmGame::PERFECT_TAP_ANCHOR - position) / 0.3f);
    markers_[i]->Owner().SetLocalScale(vec3(0.95f + 0.4f * closeness));
  }
}

void RhythmicMinigameState::OnSpawnBlob(int beatType) {
  auto& view = *connector();
  engine::Object& marker = Instantiate(*view.bitTemplate, view.lane.Get());
  // Colours repeat when there are fewer of them than beat types; beat type 1 gets the first.
  marker.GetInChildren<engine::Image>()->color =
      view.bitColors[std::size_t(beatType - 1) % view.bitColors.size()];
  marker.Get<engine::Animator>()->SetTrigger("Bump");
  markers_.emplace_back(*marker.Get<engine::Area>());
  view.speaker->SetTrigger("Bump");
  DoFOVBump();
}

void RhythmicMinigameState::RemoveFirstBlob(bool correct) {
  // The removed marker disappears in an animation, and is destroyed after this many seconds.
  constexpr float DestroyDelay = 0.4f;
  engine::Object& marker = markers_.front()->Owner();
  // The marker leaves the list at once, so ShowBlobs no longer moves it while its animation plays.
  markers_.pop_front();
  marker.Get<engine::Animator>()->SetTrigger(correct ? "correct" : "wrong");
  marker.Add<Common::Behaviours::DestroyAfter>().delay = DestroyDelay;
  judgedAt_ = Clock::UnscaledTime();
  connector()->circle->color = correct ? Hit : Miss;
}

// The argument isn't needed, since the song's tempo comes from the game's current difficulty. The
// new song waits in the controller until a switch is due.
void RhythmicMinigameState::SetTempo(float) {
  if (!game_ || !rhythmController_) return;
  const bool first = game_->currentDifficulty() == 0;
  SetMessage(first ? "dance.getready" : "dance.faster", first ? "Get ready!" : "Faster!");
  if (!first)
    rhythmController_->SetTempoAndClip(game_->difficulty().tempo, game_->difficulty().musicClip);
}

void RhythmicMinigameState::SetMessage(const char* key, const char* english) {
  connector()->getReadyText->text =
      engine::Utf::ToUpper(Common::Managers::TranslationsManager::GetText(key, english));
}

void RhythmicMinigameState::DoFOVBump() { fovBumpedAt_ = Clock::UnscaledTime(); }

void RhythmicMinigameState::OnCorrectHit(int) {
  RemoveFirstBlob(true);
  DoFOVBump();
}
void RhythmicMinigameState::OnBeat(int) { beatAt_ = Clock::UnscaledTime(); }

void RhythmicMinigameState::End(const char* key, const char* english) {
  rhythmController_->Pause();
  SetMessage(key, english);
  // From now on UpdateState no longer advances the music or the game, and closes the screen after
  // three seconds.
  returnsAt_ = Clock::UnscaledTime() + 3;
  Manager::Get<Common::Managers::StatsManager>().MinigameFinished(
      graphicScene_->GetGameType(), game_->stage() == RhythmGame::Stage::Won);
}

}  // namespace States
