/*
 * Runs one cut-scene at a time, act by act. StartScene only opens CutScenesState, which calls
 * Begin once it is open. An act ends when its triggered animators have reported through OnPartEnd,
 * or when OnFrame finds its time used up. After the last act, End gives the view back to the
 * player; the screen then notices that nothing is playing, closes and calls Closed, which tells
 * the listeners. A set scene_ is what counts as playing.
 */
#include "cutscenes/cut_scenes_manager.h"

#include "common/scene/camera_handle.h"
#include "common/scene/game_utils.h"
#include "cutscenes/cut_scenes_state.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "player/player.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(CutScenesManager)

using Common::Managers::StateMachineManager;

namespace {
/// An act ends at the latest this many seconds after its `actTime`. Normally its animators report
/// the end, but an animator can be missing.
constexpr double ActTimeout = 1;
}  // namespace

bool CutScenesManager::StartScene(int id, engine::Object* caller) {
  if (IsPlaying() || id < 0 || id >= std::ssize(Scenes())) return false;
  auto parameter = std::make_shared<States::CutScenesStateParameter>();
  // The subject is held as a Ref, because it may be destroyed before the screen opens.
  parameter->onInitEnded = [this, id, about = engine::Ref(caller)] { Begin(id, about); };
  Get<StateMachineManager>().PushState<States::CutScenesState>(parameter);
  return true;
}

bool CutScenesManager::StartIntroScene(bool outro, engine::Object* caller) {
  const auto scenes = Scenes();
  for (int id = 0; id < std::ssize(scenes); ++id)
    if (CanPlayIntro(*scenes[id], id, outro)) return StartScene(id, caller);
  return false;
}

std::string CutScenesManager::PlayedKey(const CutScene& scene, int id) {
  std::string key = "scene." + std::to_string(id) + ".PlayedTime";
  // A scene for every world adds the world's id, so that each world has its own count. A scene
  // tied to one world needs only its index.
  if (scene.introOutroForWorld < 0)
    key += "." + Get<SavedWorldManager>().GetCurrentWorld().uniqueId;
  return key;
}

bool CutScenesManager::CanPlayIntro(const CutScene& scene, int id, bool outro) {
  const int world = scene.introOutroForWorld;
  if (world >= 0 && world != Get<SavedWorldManager>().GetCurrentWorld().ShippedNumber())
    return false;
  if (!(outro ? scene.outroScene : scene.introScene)) return false;
  // With a limit of 1, a stored count of 0 lets the scene play and a count of 1 doesn't.
  return scene.timesAllowedToPlay < 0 ||
         engine::Store::GetInt(PlayedKey(scene, id)) < scene.timesAllowedToPlay;
}

void CutScenesManager::Begin(int id, engine::Ref<engine::Object> caller) {
  scene_ = Scenes().at(id);
  const Player* player = Player::get();
  currentCaller_ = caller || !player ? caller.Get() : &player->Owner();
  SpawnCamera();
  if (scene_->freezePlayer) FreezePlayer();
  nextAct_ = 0;
  StartNextAct();
  // A scene without acts has already ended here and isn't counted as played.
  if (!IsPlaying()) return;
  // The play is counted at the start, so a scene that the player skips uses up a play too.
  GameUtils::IncreaseStoredCounter(PlayedKey(*scene_, id));
  engine::Store::WriteSoon();
}

void CutScenesManager::SpawnCamera() {
  playersCamera_ = CameraHandle::Main();
  cameraHolder_ = engine::Instantiate(*cameraObjectHolderTemplate);
  if (!playersCamera_) return;
  // The camera joins the scene of the player's camera, which has the world's fog and light.
  cameraHolder_->MoveToScene(playersCamera_->Owner().GetScene());
  for (auto* camera : cameraHolder_->GetAllInChildren<engine::Camera>(engine::Search::All))
    camera->farClip = playersCamera_->farClip;  // the world's view distance
}

void CutScenesManager::FreezePlayer() {
  const Player* player = Player::get();
  if (!player) return;
  engine::Object& anchor = scene_->Owner();
  // The scene's own object serves as the anchor, so it is moved to the player first to hold the
  // body where it is.
  anchor.SetPosition(player->Owner().Position());
  frozenPlayer_ = Carried::Take(anchor, {.hidden = true, .inCutscene = true});
}

void CutScenesManager::StartNextAct() {
  CleanUpAct();
  const auto acts = scene_->acts();
  if (nextAct_ >= acts.size()) return End();
  act_ = acts[nextAct_++];
  // The number rises before the animators are triggered, so that a CutSceneTick entered for this
  // act stores the new one.
  ++actNumber_;
  // An act of 6 s that begins at 100 s is cut off once the clock passes 107 s.
  actEnds_ = engine::Clock::Time() + act_->actTime + ActTimeout;
  unfinishedParts_ = act_->Run(currentCaller_);
}

void CutScenesManager::CleanUpAct() {
  if (act_) act_->CleanUp();
  act_ = nullptr;
}

void CutScenesManager::OnPartEnd() {
  // If no animator was triggered, the count starts at 0 and can't come down to it, so such an act
  // lasts until its timeout.
  if (act_ && --unfinishedParts_ == 0) StartNextAct();
}

void CutScenesManager::OnFrame() {
  if (!IsPlaying()) return;
  if (!cameraHolder_) return End();  // the camera is gone, because the player has left the world
  if (engine::Clock::Time() > actEnds_) StartNextAct();
}

void CutScenesManager::End() {
  if (!IsPlaying()) return;
  CleanUpAct();
  // Dropping the hold releases the player.
  frozenPlayer_ = {};
  scene_ = nullptr;
  currentCaller_ = nullptr;
  if (playersCamera_) {
    playersCamera_->SetEnabled(true);
    playersCamera_->farClip = std::max(playersCamera_->farClip, CameraHandle::Main()->farClip);
  }
  engine::Destroy(cameraHolder_);
}

void CutScenesManager::Closed() {
  // The screen can close while the scene is still playing, so it is ended first; otherwise this
  // does nothing.
  End();
  // The event is emptied before the listeners run, so one that adds itself again is kept for the
  // next scene.
  std::exchange(onSceneEnded, {})();
}

void CutScenesManager::RegisterAnimator(const std::string& key, AnimatorHandler& handler) {
  // A later handler with the same key replaces the earlier one.
  animatorHandlers_[key] = handler;
}

engine::Animator* CutScenesManager::GetAnimator(const std::string& key) const {
  auto found = animatorHandlers_.find(key);
  const AnimatorHandler* handler = found == animatorHandlers_.end() ? nullptr : found->second.Get();
  return handler ? handler->animator.Get() : nullptr;
}
