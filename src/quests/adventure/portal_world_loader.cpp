#include "cutscenes/cut_scenes_manager.h"
#include "interactive/interactive_object.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "worlds/screens/choose_world_state.h"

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
  void Travel() const {
    if (!suppressLoadingLevel)
      Manager::Get<StateMachineManager>().PushState<States::ChooseWorldState>();
  }
};
REGISTER_COMPONENT(PortalWorldLoader)
