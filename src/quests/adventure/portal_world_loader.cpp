#include "cutscenes/cut_scenes_manager.h"
#include "engine/core/resources.h"
#include "engine/graphics/sprite.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "player/player.h"
#include "ports/pets.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "quests/quest_notification.h"
#include "screens/play/play.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/landscape.h"
#include "worlds/screens/world_name_select_state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_record.h"

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

/// A gate to other worlds, for who carries what it asks for: AdventureQuestManager knows that. Who
/// walks into its light passes it, too.
class PortalWorldLoader : public InteractiveObject {
 public:
  int sceneNumberDefault = -1;          // played when it stays closed
  bool suppressLoadingLevel = false;    // it leads nowhere: the farewell is all
  engine::Ref<engine::Object> opening;  // seen while the player could pass
  DESCRIBE(PortalWorldLoader, InteractiveObject, sceneNumberDefault, suppressLoadingLevel, opening)

  void OnFrame() override {
    const bool isOpen = Manager::Contains<AdventureQuestManager>() && IsOpen();
    if (opening) opening->SetActive(isOpen);
    if (!std::exchange(wasOpen_, isOpen) && isOpen) TellThatItWoke();
    if (WalksIn() && isOpen && States::IsPlaying()) OnUse();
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
  static const PortalDataHolder& Portals() {
    return *Manager::Get<AdventureQuestManager>().portalDataHolder;
  }
  static bool IsOpen() { return Portals().CanPlayerUsePortal(); }
  static void TellThatItWoke() {
    using Common::Managers::TranslationsManager;
    const auto& pebbles = Portals().Here()->neededResources;
    QuestNotification::Show(
        "gate.awake", "The old gate is awake!",
        TranslationsManager::GetText("gate.awake.follow", "Walk into its light"),
        pebbles.empty() ? nullptr : ResourcePickup(pebbles[0].id).picture);
  }
  /// He took the step that leads into the light. Who is set down in it, such as on his arrival,
  /// didn't.
  bool WalksIn() {
    constexpr float Step = 1, Width = 2.6f, Height = 3, Depth = 0.8f;
    const Player* player = Player::get();
    if (!player) return false;
    const engine::vec3 feet = Owner().ToLocal(player->Feet()),
                       before = std::exchange(feetBefore_, feet);
    auto isInLight = [](engine::vec3 at) {
      return std::abs(at.x) < Width / 2 && std::abs(at.z) < Depth / 2 && at.y > -1 && at.y < Height;
    };
    return isInLight(feet) && !isInLight(before) && glm::distance(feet, before) < Step;
  }
  /// Behind each gate lies a world that is new at first, and looks like another one. Where the
  /// player can't have one more, he chooses.
  void Travel() {
    if (suppressLoadingLevel) return;
    Dunmarl::Pets::get().ComeAlong();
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
  bool wasOpen_ = true;  // nobody is told what he knows from his last visit
  engine::vec3 feetBefore_{0};
};
REGISTER_COMPONENT(PortalWorldLoader)
