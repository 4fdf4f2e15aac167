#include "voxel/behaviours/door_trigger.h"

#include "engine/graphics/renderer.h"

namespace Dunmarl {

REGISTER_COMPONENT(DoorTrigger)

void HighlightDoor(const VoxelInfo& cell) {
  engine::Object* frame = engine::FindObject("selected block graphics doors");
  if (!frame || !cell) return;
  frame->SetPosition(cell.Position());
  if (auto* renderer = frame->Get<engine::Renderer>()) renderer->SetEnabled(true);
}

}  // namespace Dunmarl
