// Cut-scenes are written as objects below the CutScenesManager, in any file of
// content/scenes/MainScene/. A scene's acts play in order. The parts of an act start together, and
// each triggers animators that it names by their keys:
//
//   <object name="the dragon comes" parent="CutScenesManager" order="30">
//     <CutScene introScene="true" timesAllowedToPlay="1"/>
//     <object name="it flies"> <CutSceneAct actTime="6"/>
//       <CutScenePart> <settings animatorKey="camera" animatorTriggerKey="follow"/>
//                      <settings animatorKey="dragon" textTranslationKey="dragon.roar"/>
//                      </CutScenePart>
//     </object>
//   </object>
//
// Play counts are saved under a scene's index, so add new scenes at the end.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cutscenes/cut_scene_worker.h"
#include "engine/core/template.h"

/// Tells one animator what to do in an act of a cut-scene.
struct AnimatorSetting {
  std::string animatorKey;  // the key under which an AnimatorHandler registered the animator
  std::string animatorTriggerKey = "StartTrigger";
  std::string textTranslationKey;
  DESCRIBE(AnimatorSetting, void, animatorKey, animatorTriggerKey, textTranslationKey)
  REQUIRED(animatorKey)

  /// Returns the animator registered under `animatorKey`, or null if there is none.
  engine::Animator* animator() const;
  CutSceneWorker* worker() const;
};

class CutScenePart : public engine::Component {
 public:
  std::vector<AnimatorSetting> settings;
  DESCRIBE(CutScenePart, engine::Component, settings)

  /// Starts this part's CutSceneWorkers and triggers its animators. Returns how many animators were
  /// triggered.
  virtual int RunAnimators(engine::Object* caller);
  virtual void CleanUp();

 protected:
  int Run(const WorkerParameter& shared);
};

/// A cut-scene part that spawns its own animated object and destroys it when the act ends.
class CutScenePartCustom : public CutScenePart {
 public:
  std::shared_ptr<engine::Template> animatorObjectTemplate;
  DESCRIBE(CutScenePartCustom, CutScenePart, animatorObjectTemplate)
  REQUIRED(animatorObjectTemplate)

  int RunAnimators(engine::Object* caller) override;
  void CleanUp() override;

 private:
  engine::Ref<engine::Object> figure_;
};

/// A cut-scene part that hands `newSprite` to the ImageSwapWorkers of its animators.
class CutScenePartSwapImage : public CutScenePart {
 public:
  std::shared_ptr<engine::Sprite> newSprite;
  DESCRIBE(CutScenePartSwapImage, CutScenePart, newSprite)
  REQUIRED(newSprite)

  int RunAnimators(engine::Object* caller) override;
};

class CutSceneAct : public engine::Component {
 public:
  /// The act's length in seconds; it ends when its animators finish, or at the latest 1 s after
  /// this time.
  float actTime = 10;
  DESCRIBE(CutSceneAct, engine::Component, actTime)

  /// Starts all CutSceneParts of this act. Returns how many animators were triggered.
  int Run(engine::Object* caller) const;
  void CleanUp() const;
};

/// A cut-scene; its acts are the objects below it. The player has no control while it plays.
class CutScene : public engine::Component {
 public:
  bool freezePlayer = false;    // hides the player and holds the body in place, even in mid-air
  int timesAllowedToPlay = -1;  // how often the cut-scene plays as an intro or outro; -1: no limit
  bool introScene = false, outroScene = false;
  /// The WorldData::ShippedNumber of the world whose intro or outro this scene is. At -1 it serves
  /// every world, with a separate play count for each.
  int introOutroForWorld = -1;
  DESCRIBE(CutScene, engine::Component, freezePlayer, timesAllowedToPlay, introScene, outroScene,
           introOutroForWorld)

  std::vector<CutSceneAct*> acts() const { return Owner().GetAllInChildren<CutSceneAct>(); }
};
