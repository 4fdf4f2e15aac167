/*
 * Lets the player start a cut-scene by using an object; without a CutScenesManager, nothing
 * happens.
 */
#include "cutscenes/cut_scene_player_base.h"

#include "cutscenes/cut_scenes_manager.h"

REGISTER_COMPONENT(CutScenePlayerBase)

void CutScenePlayerBase::OnUse() {
  using Common::Managers::Manager;
  if (Manager::Contains<CutScenesManager>())
    Manager::Get<CutScenesManager>().StartScene(sceneNumber, &Owner());
}
