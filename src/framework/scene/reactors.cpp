/*
 * Prepares the reactors when they are created: each looks for its target on its own object if none
 * is set, and the restorable ones record the state that Restore brings back.
 */
#include "framework/scene/reactors.h"

namespace Common::Behaviours::Reactors {

REGISTER_COMPONENT(AddForceReactor)
REGISTER_COMPONENT(AnimatorTriggerReactor)
REGISTER_COMPONENT(ChangeMaterialReactor)
REGISTER_COMPONENT(ChangeMeshReactor)
REGISTER_COMPONENT(PlaySoundReactor)

void AddForceReactor::OnCreated() {
  if (!applyForceTo) applyForceTo = Owner().Get<engine::Body>();
  basePosition_ = Owner().Position();
  baseRotation_ = Owner().Rotation();
  baseScale_ = Owner().LocalScale();
  baseUseGravity_ = applyForceTo->useGravity;
  baseIsKinematic_ = applyForceTo->kinematic;
}

void AddForceReactor::React() {
  applyForceTo->useGravity = useGravity;
  applyForceTo->kinematic = isKinematic;
  // Only the direction counts, not the distance: with the origin at (0, 0, 0), the body at (0, 0,
  // 4) and a forcePower of 100, the force is (0, 0, 100).
  auto direction = applyForceTo->Owner().Position() - pushOrigin->Position();
  applyForceTo->AddForce(engine::Normalized(direction) * forcePower, forceMode);
}

void AddForceReactor::Restore() {
  applyForceTo->useGravity = baseUseGravity_;
  applyForceTo->kinematic = baseIsKinematic_;
  Owner().SetPosition(basePosition_);
  Owner().SetRotation(baseRotation_);
  Owner().SetLocalScale(baseScale_);
}

void AnimatorTriggerReactor::OnCreated() {
  if (!triggerIn) triggerIn = Owner().Get<engine::Animator>();
}

void ChangeMaterialReactor::OnCreated() {
  if (!replaceMaterialIn) replaceMaterialIn = Owner().Get<engine::Renderer>();
  // The shared pointer keeps the old material alive while React has replaced it.
  baseMaterial_ = replaceMaterialIn->materials.at(materialIndex);
}

void ChangeMeshReactor::OnCreated() {
  if (!replaceMeshIn) replaceMeshIn = Owner().Get<engine::Model>();
  baseMesh_ = replaceMeshIn->mesh;
}

}  // namespace Common::Behaviours::Reactors
