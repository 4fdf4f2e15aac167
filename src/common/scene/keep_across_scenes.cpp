/*
 * Moves the root of the object's tree to the boot scene.
 */
#include "common/scene/keep_across_scenes.h"

#include "engine/core/scene.h"

namespace Common::Utils {

REGISTER_COMPONENT(KeepAcrossScenesBehaviour)

void KeepAcrossScenesBehaviour::OnCreated() {
  engine::Object& root = Owner().Root();
  // Nothing to do if another component has already moved the tree.
  if (&root.GetScene() != &engine::Scenes::Boot()) root.MoveToScene(engine::Scenes::Boot());
}

}  // namespace Common::Utils
