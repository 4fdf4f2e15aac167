// What takes part in cut-scenes: figures that are called by a key, and the jobs they do besides
// their motion.
#pragma once

#include <memory>
#include <string>

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/graphics/particles.h"
#include "framework/config/translate_text.h"

/// Makes an animated object known to the cut-scenes under a key:
///
///   <object name="dragon"> <Animator controller="dragon/motion"/> <AnimatorHandler key="dragon"/>
class AnimatorHandler : public engine::Component {
 public:
  std::string key;
  engine::Ref<engine::Animator> animator;  // the first one on it or below it, if none is named
  DESCRIBE(AnimatorHandler, engine::Component, key, animator)
  REQUIRED(key)

  void OnCreated() override;
};

/// What the part of a scene hands to a worker.
struct WorkerParameter {
  std::string text{};                           // translation key; empty: leaves the text alone
  std::shared_ptr<engine::Sprite> newSprite{};  // to be shown
  engine::Ref<engine::Object> caller{};         // what the scene is about
};

/// Beside an Animator: does the rest of the figure's job in an act. This one shows words.
class CutSceneWorker : public engine::Component {
 public:
  engine::Ref<TranslateText> translationText;
  DESCRIBE(CutSceneWorker, engine::Component, translationText)

  virtual void DoJob(const WorkerParameter& parameter);
  /// The act is over.
  virtual void CleanUp() {}
};

/// Brings a camera to what the scene is about. From then on it sees in place of the player's, until
/// the scene is over.
class CameraMoverWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::Object> cameraHolder;
  DESCRIBE(CameraMoverWorker, CutSceneWorker, cameraHolder)
  REQUIRED(cameraHolder)

  void DoJob(const WorkerParameter& parameter) override;
};

/// Lets particles fly, until the act is over.
class FireParticlesWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::ParticleSystem> particles;
  DESCRIBE(FireParticlesWorker, CutSceneWorker, particles)
  REQUIRED(particles)

  void DoJob(const WorkerParameter& parameter) override;
  void CleanUp() override;
};

/// Shows a picture as long as the act lasts.
class ImageSwapWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::Image> imageToSwap;
  DESCRIBE(ImageSwapWorker, CutSceneWorker, imageToSwap)
  REQUIRED(imageToSwap)

  void DoJob(const WorkerParameter& parameter) override;
  void CleanUp() override;
};
