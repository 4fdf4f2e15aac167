// Small effects that a button, an animation clip or code triggers by calling React.
//
//   <object name="lamp"> <Model mesh="lamp"/> <ChangeMaterialReactor newMaterial="lamp-on"/>
//   ...
//   <Button onClick="React"/>
#pragma once

#include "engine/animation/animator.h"
#include "engine/bodies/body.h"
#include "engine/graphics/renderer.h"
#include "framework/audio/sound.h"

namespace Common::Behaviours::Reactors {

class AbstractReactor : public engine::Component {
 public:
  DESCRIBE(AbstractReactor, engine::Component)
  OPERATIONS(AbstractReactor, React)
  virtual void React() = 0;
};

/// A reactor that can restore the state from the time it was created.
class AbstractRestorableReactor : public AbstractReactor {
 public:
  DESCRIBE(AbstractRestorableReactor, AbstractReactor)
  OPERATIONS(AbstractRestorableReactor, Restore)
  virtual void Restore() = 0;
};

/// A reactor that pushes a rigid body away from `pushOrigin`.
class AddForceReactor : public AbstractRestorableReactor {
 public:
  engine::Ref<engine::Object> pushOrigin;
  float forcePower = 100;
  engine::ForceMode forceMode = engine::ForceMode::Impulse;
  engine::Ref<engine::Body> applyForceTo;        // by default the body on the same object
  bool useGravity = false, isKinematic = false;  // the settings that React gives the pushed body
  DESCRIBE(AddForceReactor, AbstractRestorableReactor, pushOrigin, forcePower, forceMode,
           applyForceTo, useGravity, isKinematic)
  REQUIRED(pushOrigin)

  void OnCreated() override;
  void React() override;
  void Restore() override;

 private:
  engine::vec3 basePosition_{0}, baseScale_{1};
  engine::quat baseRotation_ = engine::NoTurn;
  bool baseUseGravity_ = false, baseIsKinematic_ = false;
};

class AnimatorTriggerReactor : public AbstractReactor {
 public:
  std::string triggerName;
  engine::Ref<engine::Animator> triggerIn;  // by default the animator on the same object
  DESCRIBE(AnimatorTriggerReactor, AbstractReactor, triggerName, triggerIn)
  REQUIRED(triggerName)

  void OnCreated() override;
  void React() override { triggerIn->SetTrigger(triggerName); }
};

class ChangeMaterialReactor : public AbstractRestorableReactor {
 public:
  std::shared_ptr<engine::Material> newMaterial;
  int materialIndex = 0;
  engine::Ref<engine::Renderer> replaceMaterialIn;  // by default the renderer on the same object
  DESCRIBE(ChangeMaterialReactor, AbstractRestorableReactor, newMaterial, materialIndex,
           replaceMaterialIn)

  void OnCreated() override;
  void React() override { replaceMaterialIn->materials.at(materialIndex) = newMaterial; }
  void Restore() override { replaceMaterialIn->materials.at(materialIndex) = baseMaterial_; }

 private:
  std::shared_ptr<engine::Material> baseMaterial_;
};

class ChangeMeshReactor : public AbstractRestorableReactor {
 public:
  std::shared_ptr<engine::Mesh> newMesh;
  engine::Ref<engine::Model> replaceMeshIn;  // by default the model on the same object
  DESCRIBE(ChangeMeshReactor, AbstractRestorableReactor, newMesh, replaceMeshIn)

  void OnCreated() override;
  void React() override { replaceMeshIn->mesh = newMesh; }
  void Restore() override { replaceMeshIn->mesh = baseMesh_; }

 private:
  std::shared_ptr<engine::Mesh> baseMesh_;
};

class PlaySoundReactor : public AbstractReactor {
 public:
  Managers::Audio::Sound soundConfig;
  DESCRIBE(PlaySoundReactor, AbstractReactor, soundConfig)

  void React() override { soundConfig.Play(&Owner()); }
};

}  // namespace Common::Behaviours::Reactors
