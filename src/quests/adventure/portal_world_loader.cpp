#include "common/core/fill_in.h"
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
#include "voxel/core/standing.h"
#include "voxel/terrain/landscape.h"
#include "worlds/screens/world_name_select_state.h"
#include "worlds/screens/worlds_screen.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_ledger.h"
#include "worlds/storage/world_record.h"

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

/// A gate to another world. It is open while the player carries the resources that the portal data
/// of AdventureQuestManager lists for this world. To travel, the player uses the gate or walks into
/// its light.
class PortalWorldLoader : public InteractiveObject {
 public:
  int sceneNumberDefault = -1;          // the cutscene that is played if the gate is closed
  bool suppressLoadingLevel = false;    // if true, the gate plays its cutscene but leads nowhere
  engine::Ref<engine::Object> opening;  // shown while the gate is open
  DESCRIBE(PortalWorldLoader, InteractiveObject, sceneNumberDefault, suppressLoadingLevel, opening)

  void OnFrame() override {
    const bool isOpen = Manager::Contains<AdventureQuestManager>() && IsOpen();
    if (opening) opening->SetActive(isOpen);
    const bool wakes = !std::exchange(wasOpen_, isOpen) && isOpen;
    if (!std::exchange(hasMetPlayer_, Player::get() != nullptr) && isOpen) {
      hasToldWay_ = IsPlayerNear();  // who arrives beside the gate has been here before
      LetOutOfLight();
    }
    if (isOpen && !hasToldWay_ && (wakes || IsPlayerNear())) TellWay();
    if (HasWalkedIn() && isOpen && States::IsPlaying()) OnUse();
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
  bool IsPlayerNear() const {
    constexpr float Distance = 9;
    const Player* player = Player::get();
    return player && glm::distance(player->Feet(), Owner().Position()) < Distance;
  }
  /// Tells the player that the gate is open, and where it leads.
  void TellWay() {
    hasToldWay_ = true;
    const auto& pebbles = Portals().Here()->neededResources;
    QuestNotification::Show("gate.awake", "The old gate is awake!", Way(),
                            pebbles.empty() ? nullptr : ResourcePickup(pebbles[0].id).picture);
  }
  std::string Way() const {
    using Common::Managers::TranslationsManager;
    if (const auto world = WorldBehind())
      return Common::Utils::FillIn(
          TranslationsManager::GetText("gate.awake.world", "Its light leads to: {0}"), world->name);
    return CanCreateWorld()
               ? TranslationsManager::GetText("gate.awake.new", "Its light leads to a new land")
               : TranslationsManager::GetText("gate.awake.follow", "Walk into its light");
  }
  bool IsInLight(engine::vec3 feet) const {
    constexpr float Width = 2.6f, Height = 3, Depth = 0.8f;  // the size of the light, in units
    const engine::vec3 at = Owner().ToLocal(feet);
    return std::abs(at.x) < Width / 2 && std::abs(at.z) < Depth / 2 && at.y > -1 && at.y < Height;
  }
  /// Moves a player who arrives in this world inside the light to the ground before the gate. He
  /// left through it, so he was last here in its light, and has to walk in to leave again.
  void LetOutOfLight() {
    constexpr float HalfHeight = 0.75f, MinDistance = 1.5f;  // of the body; from the gate
    Player* player = Player::get();
    if (!player || !IsInLight(player->Feet())) return;
    // Nearer to the gate, the camera behind the player would be in its light.
    for (const float distance : {4.0f, -4.0f, 5.0f, -5.0f, 3.0f, -3.0f}) {
      const auto feet = Dunmarl::Standing::Nearest(Owner().ToWorld({0, 0.1f, distance}), {});
      if (!feet || std::abs(Owner().ToLocal(*feet).z) < MinDistance) continue;
      const float yaw = Owner().Angles().y + (distance > 0 ? 0.0f : 180.0f);  // away from the gate
      return player->SetDown(*feet + engine::Up * HalfHeight, yaw);
    }
  }
  /// Whether the player walked into the gate's light since the last frame. A player who was put
  /// into it doesn't count.
  bool HasWalkedIn() {
    constexpr float MaxStep = 1;  // units; a longer move is a teleport
    const Player* player = Player::get();
    if (!player) return false;
    const engine::vec3 feet = player->Feet(), before = std::exchange(feetBefore_, feet);
    return IsInLight(feet) && !IsInLight(before) && glm::distance(feet, before) < MaxStep;
  }
  /// The world that this gate leads to: the one that it created, or else the one whose gate created
  /// this world. Null if there is neither.
  WorldDataPtr WorldBehind() const {
    auto& worlds = Manager::Get<SavedWorldManager>();
    const auto created = worlds.GetWorldById(*behind_);
    return created ? created : worlds.GetWorldById(*origin_);
  }
  /// Loads the world behind this gate. If there is none, it is created with another landscape than
  /// this world's. If the player can't create any more worlds, the list of worlds opens instead.
  void Travel() {
    if (suppressLoadingLevel) return;
    Dunmarl::Pets::get().ComeAlong();
    auto& worlds = Manager::Get<SavedWorldManager>();
    if (!WorldBehind()) {
      if (!CanCreateWorld()) return States::OpenWorlds();
      using Dunmarl::Landscape, Dunmarl::Engine;
      const WorldData& here = worlds.GetCurrentWorld();
      behind_.Save(worlds.AddNewUserWorld(worlds.GetNameOfNewWorld(),
                                          Landscape::Draw(Engine::NewSeed(), here.landscape)));
      const std::string folder = worlds.GetWorldById(*behind_)->GetPath();
      Common::Utils::StoredRecord<std::string>(folder + "/" + SavedWorldManager::OriginKey)
          .Save(here.uniqueId);
    }
    worlds.ChangeWorld(WorldBehind()->uniqueId, true);
  }
  static bool CanCreateWorld() {
    return Manager::Get<StateMachineManager>().ContainsState(
               engine::Type::Of<States::WorldNameSelectState>()) &&
           Manager::Get<SavedWorldManager>().GetNumberOfUsedSlots() <
               Gameplay::ModelManager::Of<WorldsSettingsModule>().GetFreeWorlds();
  }

  WorldRecord<std::string> behind_{"adventure.gate"};  // the id of the world that this gate created
  /// The id of the world whose gate created this one.
  WorldLedger<std::string> origin_{SavedWorldManager::OriginKey};
  /// True at first, so that a gate that is open on arrival doesn't count as waking.
  bool wasOpen_ = true;
  bool hasToldWay_ = false;
  bool hasMetPlayer_ = false;  // false until the gate's first frame with a player
  engine::vec3 feetBefore_{0};
};
REGISTER_COMPONENT(PortalWorldLoader)
