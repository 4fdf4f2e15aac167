// Cut-scenes are written as objects below the CutScenesManager, in any file of
// content/scenes/MainScene/. A scene has acts, one after the other; the parts of an act begin
// together, and each sets figures in motion, which are called by their keys:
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
// The game remembers by its number how often a scene was played: new ones come last.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cutscenes/cut_scene_worker.h"
#include "engine/core/template.h"

/// What one figure does in an act.
struct AnimatorSetting {
  std::string animatorKey;  // of its AnimatorHandler
  std::string animatorTriggerKey = "StartTrigger";
  std::string textTranslationKey;
  DESCRIBE(AnimatorSetting, void, animatorKey, animatorTriggerKey, textTranslationKey)
  REQUIRED(animatorKey)

  /// None if there is no such figure now.
  engine::Animator* animator() const;
  CutSceneWorker* worker() const;
};

class CutScenePart : public engine::Component {
 public:
  std::vector<AnimatorSetting> settings;
  DESCRIBE(CutScenePart, engine::Component, settings)

  /// Returns how many figures it set in motion.
  virtual int RunAnimators(engine::Object* caller);
  virtual void CleanUp();

 protected:
  int Run(const WorkerParameter& shared);
};

/// Brings a figure of its own, which is there for this act alone.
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

/// Gives a picture to those who can show one.
class CutScenePartSwapImage : public CutScenePart {
 public:
  std::shared_ptr<engine::Sprite> newSprite;
  DESCRIBE(CutScenePartSwapImage, CutScenePart, newSprite)
  REQUIRED(newSprite)

  int RunAnimators(engine::Object* caller) override;
};

class CutSceneAct : public engine::Component {
 public:
  float actTime = 10;  // seconds
  DESCRIBE(CutSceneAct, engine::Component, actTime)

  /// Returns how many figures are in motion now.
  int Run(engine::Object* caller) const;
  void CleanUp() const;
};

/// The player rests while it is played.
class CutScene : public engine::Component {
 public:
  bool freezePlayer = false;    // hides the player and holds the body in place, even in mid-air
  int timesAllowedToPlay = -1;  // as an intro or outro; -1: always
  bool introScene = false, outroScene = false;
  /// The world that it opens or closes, by WorldData::ShippedNumber; -1: each one, counted apart.
  int introOutroForWorld = -1;
  DESCRIBE(CutScene, engine::Component, freezePlayer, timesAllowedToPlay, introScene, outroScene,
           introOutroForWorld)

  std::vector<CutSceneAct*> acts() const { return Owner().GetAllInChildren<CutSceneAct>(); }
};
