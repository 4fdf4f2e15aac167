#include "voxel/behaviours/persistent_object.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(PersistentObject)

void PersistentObject::OnCreated() {
  static int last = 0;
  number_ = ++last;
}

void PersistentObject::OnStart() {
  // An object that is less than this many units from an older one of the same block is a duplicate,
  // and is destroyed.
  constexpr float MaxOffset = 0.2f;
  for (const auto* other : engine::FindAll<PersistentObject>())
    if (other->IsOlderThan(*this) && other->parentVoxel == parentVoxel &&
        glm::distance(other->Owner().Position(), Owner().Position()) < MaxOffset)
      return engine::Destroy(&Owner());
  Owner().SetParent(nullptr);
  timer_ = resetTimer;
}

void PersistentObject::OnFrame() {
  if (Dunmarl::Engine::PositionToVoxelInfo(Owner().Position()).GetVoxel() == parentVoxel)
    timer_ = resetTimer;
  else if (timer_ <= 0)
    engine::Destroy(&Owner());
  else
    timer_ -= engine::Clock::Delta();
}
