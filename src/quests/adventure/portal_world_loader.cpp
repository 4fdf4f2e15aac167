#include "cutscenes/cut_scenes_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "interactive/interactive_object.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/landscape.h"
#include "worlds/screens/world_name_select_state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_record.h"

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

/// A gate to other worlds, for who carries what it asks for: AdventureQuestManager knows that.
class PortalWorldLoader : public InteractiveObject {
 public:
  int sceneNumberDefault = -1;          // played when it stays closed
  bool suppressLoadingLevel = false;    // it leads nowhere: the farewell is all
  engine::Ref<engine::Object> opening;  // seen while the player could pass
  DESCRIBE(PortalWorldLoader, InteractiveObject, sceneNumberDefault, suppressLoadingLevel, opening)

  void OnFrame() override {
    if (opening) opening->SetActive(Manager::Contains<AdventureQuestManager>() && IsOpen());
  }

  void OnUse() override {
    auto& scenes = Manager::Get<CutScenesManager>();
    if (!IsOpen()) {
      scenes.StartScene(sceneNumberDefault, &Owner());
    } else if (scenes.StartIntroScene(true, &Owner())) {
      scenes.onSceneEnded.Add(*this, [this] { Travel(); });
    } else {
      Travel();
    }
  }

 private:
  static bool IsOpen() {
    return Manager::Get<AdventureQuestManager>().portalDataHolder->CanPlayerUsePortal();
  }
  /// Behind each gate lies a world that is new at first, and looks like another one. Where the player can't have another one,
  /// he chooses.
  void Travel() {
    if (suppressLoadingLevel) return;
    auto& worlds = Manager::Get<SavedWorldManager>();
    if (!worlds.GetWorldById(*behind_)) {
      if (!CanMakeWorlds()) return States::OpenWorlds();
      using Dunmarl::Landscape, Dunmarl::Engine;
      const std::string here = worlds.GetCurrentWorld().landscape;
      behind_.Save(worlds.AddNewUserWorld(worlds.GetNameOfNewWorld(),
                                          Landscape::Draw(Engine::NewSeed(), here)));
    }
    worlds.ChangeWorld(*behind_, true);
  }
  static bool CanMakeWorlds() {
    return Manager::Get<StateMachineManager>().ContainsState(
               engine::Type::Of<States::WorldNameSelectState>()) &&
           Manager::Get<SavedWorldManager>().GetNumberOfUsedSlots() <
               Gameplay::ModelManager::Of<WorldsSettingsModule>().GetFreeWorlds();
  }

  WorldRecord<std::string> behind_{"adventure.gate"};  // its id
};
REGISTER_COMPONENT(PortalWorldLoader)
