// Plays cut-scenes: short animations inside the running world. cut_scene.h shows how to write one.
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
  /// The camera rig, spawned for each scene and destroyed when it ends.
  std::shared_ptr<engine::Template> cameraObjectHolderTemplate;
  DESCRIBE(CutScenesManager, Manager, cameraObjectHolderTemplate)
  REQUIRED(cameraObjectHolderTemplate)

  /// Starts the scene with index `id` in the next GUI pass, on top of any open screen. The camera
  /// looks at `caller`, or at the player if that is null. Returns false if there is no such scene
  /// or one is playing.
  bool StartScene(int id, engine::Object* caller = nullptr);
  /// Starts the loaded world's first intro that has plays left, or its first such outro if `outro`
  /// is true. Returns false if there is none or a scene is playing.
  bool StartIntroScene(bool outro, engine::Object* caller = nullptr);
  bool IsPlaying() const { return scene_ != nullptr; }
  /// Ends the playing cut-scene, if any, and returns to the player's camera.
  void End();
  /// Raised when the current or next scene has ended and its screen is closed; the listeners are
  /// then removed. A listener may start another scene and add itself again.
  engine::Event<> onSceneEnded;

  // For the actors of a scene
  void RegisterAnimator(const std::string& key, AnimatorHandler& handler);
  /// Returns the animator registered under the key, or null if there is none or it was destroyed.
  engine::Animator* GetAnimator(const std::string& key) const;
  /// Returns the length of the current act in seconds; 0 between scenes.
  float CurrentActTime() const { return act_ ? act_->actTime : 0; }
  /// Returns a number that changes with every act (step) of a cut-scene, so that an actor can tell
  /// when its act is over.
  int CurrentAct() const { return actNumber_; }
  /// Counts one animator of the current act as finished. When all are, the next act starts.
  void OnPartEnd();
  engine::Object* CurrentCaller() const { return currentCaller_; }
  /// Returns the player's camera, which is disabled while the scene's camera is in use.
  engine::Camera* PlayersCamera() const { return playersCamera_; }

  /// Spawns the camera and runs the first act of scene `id`, once CutScenesState has opened.
  void Begin(int id, engine::Ref<engine::Object> caller);
  /// Ends the scene and raises `onSceneEnded`, once CutScenesState has closed.
  void Closed();

  void Init() override {}
  void OnFrame() override;

 private:
  std::vector<CutScene*> Scenes() const { return Owner().GetAllInChildren<CutScene>(); }
  static bool CanPlayIntro(const CutScene& scene, int id, bool outro);
  static std::string PlayedKey(const CutScene& scene, int id);
  void SpawnCamera();
  void FreezePlayer();
  void StartNextAct();
  void CleanUpAct();

  std::map<std::string, engine::Ref<AnimatorHandler>> animatorHandlers_;
  engine::Ref<CutScene> scene_;
  engine::Ref<CutSceneAct> act_;
  engine::Ref<engine::Object> currentCaller_;
  std::size_t nextAct_ = 0;
  int actNumber_ = 0;
  int unfinishedParts_ = 0;  // the number of animators still running in the cut-scene's current act
  double actEnds_ = 0;       // game time at which the act ends even if an animator never reports

  engine::Ref<engine::Object> cameraHolder_;
  Carried::Hold frozenPlayer_;
  engine::Ref<engine::Camera> playersCamera_;
};
