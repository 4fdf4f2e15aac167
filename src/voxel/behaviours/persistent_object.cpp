#include "voxel/behaviours/persistent_object.h"

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(PersistentObject)

void PersistentObject::OnCreated() {
  static int last = 0;
  number_ = ++last;
}

void PersistentObject::OnStart() {
  Owner().SetParent(nullptr);
  Owner().SetLayer(engine::Layer::PersistentObject);
  timer_ = resetTimer;
  auto& touch = Owner().Add<engine::SphereCollider>();
  touch.trigger = true;
  touch.radius = 0.1f;
  touch.Changed();
}

void PersistentObject::OnFrame() {
  if (Dunmarl::Engine::PositionToVoxelInfo(Owner().Position()).GetVoxel() == parentVoxel)
    timer_ = resetTimer;
  else if (timer_ <= 0)
    engine::Destroy(&Owner());
  else
    timer_ -= engine::Clock::Delta();
}

void PersistentObject::OnTriggerBegin(engine::Collider& other) {
  auto* another = other.Owner().Get<PersistentObject>();
  if (another && another->IsOlderThan(*this)) engine::Destroy(&Owner());
}
