// The actors of cut-scenes: animated objects registered under a key, and workers that do what an
// animation can't.
#pragma once

#include <memory>
#include <string>

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/graphics/particles.h"
#include "framework/config/translate_text.h"

/// Registers an animated object with the CutScenesManager under a key:
///
///   <object name="dragon"> <Animator controller="dragon/motion"/> <AnimatorHandler key="dragon"/>
class AnimatorHandler : public engine::Component {
 public:
  std::string key;
  engine::Ref<engine::Animator> animator;  // defaults to the first on this object or below it
  DESCRIBE(AnimatorHandler, engine::Component, key, animator)
  REQUIRED(key)

  void OnCreated() override;
};

/// The arguments that a part of a cut-scene passes to CutSceneWorker::DoJob.
struct WorkerParameter {
  std::string text{};  // translation key of the text to show; empty changes nothing
  std::shared_ptr<engine::Sprite> newSprite{};  // the picture for an ImageSwapWorker, or null
  engine::Ref<engine::Object> caller{};         // the object that the cut-scene is about
};

/// Does what a cut-scene actor's animation can't; it belongs on the object with the Animator. This
/// base class sets a translated text.
class CutSceneWorker : public engine::Component {
 public:
  engine::Ref<TranslateText> translationText;
  DESCRIBE(CutSceneWorker, engine::Component, translationText)

  virtual void DoJob(const WorkerParameter& parameter);
  /// Undoes what DoJob did. Called when the cut-scene's current act ends.
  virtual void CleanUp() {}
};

/// Moves the cut-scene camera to the object that the cut-scene is about. That camera replaces the
/// player's until the cut-scene ends.
class CameraMoverWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::Object> cameraHolder;
  DESCRIBE(CameraMoverWorker, CutSceneWorker, cameraHolder)
  REQUIRED(cameraHolder)

  void DoJob(const WorkerParameter& parameter) override;
};

/// Switches a particle system on for one act of a cut-scene.
class FireParticlesWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::ParticleSystem> particles;
  DESCRIBE(FireParticlesWorker, CutSceneWorker, particles)
  REQUIRED(particles)

  void DoJob(const WorkerParameter& parameter) override;
  void CleanUp() override;
};

/// Shows the sprite of a CutScenePartSwapImage for one act of a cut-scene.
class ImageSwapWorker : public CutSceneWorker {
 public:
  engine::Ref<engine::Image> imageToSwap;
  DESCRIBE(ImageSwapWorker, CutSceneWorker, imageToSwap)
  REQUIRED(imageToSwap)

  void DoJob(const WorkerParameter& parameter) override;
  void CleanUp() override;
};
