// Plays cut-scenes: short pieces of animation inside the running world (cut_scene.h has how they
// are written).
//
//   auto& scenes = Manager::Get<CutScenesManager>();
//   if (scenes.StartIntroScene(true, &portal))
//     scenes.onSceneEnded.Add(*this, [this] { Travel(); });
//   else
//     Travel();
#pragma once

#include <map>
#include <string>

#include "cutscenes/cut_scene.h"
#include "engine/core/event.h"
#include "engine/graphics/camera.h"
#include "framework/managers/manager.h"
#include "player/movement/carried.h"

class CutScenesManager : public Common::Managers::Manager {
 public:
  /// Brings the camera of every scene, and is there as long as one is played.
  std::shared_ptr<engine::Template> cameraObjectHolderTemplate;
  DESCRIBE(CutScenesManager, Manager, cameraObjectHolderTemplate)
  REQUIRED(cameraObjectHolderTemplate)

  /// Begins with the next GUI pass, over whatever is open. `caller` is what it is about: the camera
  /// looks there; without one, at the player. False, and nothing happens, if there is no such scene
  /// or one is played already.
  bool StartScene(int id, engine::Object* caller = nullptr);
  /// The first intro, or outro, of the loaded world that may still be played. False if none may.
  bool StartIntroScene(bool outro, engine::Object* caller = nullptr);
  bool IsPlaying() const { return scene_ != nullptr; }
  /// The player sees his own eyes' picture again. Any press ends a scene, too.
  void End();
  /// Told once, when the scene that is played, or the next one, is over and its screen gone. A
  /// listener may start another scene and listen to that.
  engine::Event<> onSceneEnded;

  // For those who take part
  void RegisterAnimator(const std::string& key, AnimatorHandler& handler);
  /// None if nobody has that key now.
  engine::Animator* GetAnimator(const std::string& key) const;
  /// How long the present act lasts; 0 between scenes.
  float CurrentActTime() const { return act_ ? act_->actTime : 0; }
  /// Another one for every act.
  int CurrentAct() const { return actNumber_; }
  /// A figure has done its part of the act.
  void OnPartEnd();
  engine::Object* CurrentCaller() const { return currentCaller_; }
  /// It rests while that of the scenes sees.
  engine::Camera* PlayersCamera() const { return playersCamera_; }

  // For the screen of the scenes
  void Begin(int id, engine::Ref<engine::Object> caller);
  void Closed();

  void Init() override {}
  void OnFrame() override;

 private:
  std::vector<CutScene*> Scenes() const { return Owner().GetAllInChildren<CutScene>(); }
  static bool CanPlayIntro(const CutScene& scene, int id, bool outro);
  static std::string PlayedKey(const CutScene& scene, int id);
  void BringCamera();
  void FreezePlayer();
  void StartNextAct();
  void CleanUpAct();

  std::map<std::string, engine::Ref<AnimatorHandler>> animatorHandlers_;
  engine::Ref<CutScene> scene_;
  engine::Ref<CutSceneAct> act_;
  engine::Ref<engine::Object> currentCaller_;
  std::size_t nextAct_ = 0;
  int actNumber_ = 0;
  int unfinishedParts_ = 0;  // of the act
  double actEnds_ = 0;       // game time, at the latest

  engine::Ref<engine::Object> cameraHolder_;
  Carried::Hold frozenPlayer_;
  engine::Ref<engine::Camera> playersCamera_;
};
