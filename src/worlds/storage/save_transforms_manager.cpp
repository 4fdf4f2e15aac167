/*
 * Hands the objects that the player places to the module "placed-things", and saves that module as
 * soon as a new one is registered. SaveTransform adds to an object's record the block it was
 * placed from, and passes that block on when the object is restored. At the start of play, objects
 * in the older format move into the same module.
 */
#include "worlds/storage/save_transforms_manager.h"

#include "common/core/json.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(SaveTransform)
REGISTER_COMPONENT(SaveTransformsManager)

namespace {
STModule& Placed() { return *Common::Managers::Manager::Get<STManager>().Module("placed-things"); }

/// An object as older versions stored it.
struct LegacyObject {
  std::string prefabName;
  engine::vec3 prefabPosition{0};
  engine::quat prefabRotation = engine::NoTurn;
  DESCRIBE(LegacyObject, void, prefabName, prefabPosition, prefabRotation)
};
struct LegacyObjects {
  std::map<std::string, std::map<std::string, LegacyObject>> transforms;  // by chunk, then by id
  DESCRIBE(LegacyObjects, void, transforms)
};
}  // namespace

void SaveTransform::Remember(Common::Model::Settings& record) const {
  record.SetInt("block", block_);
}
void SaveTransform::Recall(const Common::Model::Settings& record) {
  // A record without this entry gives NotLoaded, the value that block_ also starts with.
  const auto block = static_cast<std::uint16_t>(record.GetInt("block", Dunmarl::NotLoaded));
  for (auto* component : Owner().GetAllInChildren<MadeFromBlock>())
    component->InitAfterSpawnByPlayer(block);
}

void SaveTransformsManager::Init() {
  Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
}

void SaveTransformsManager::RegisterTransform(engine::Object& object) {
  auto* controller = object.Get<SaveTransform>();
  if (!controller) return;
  // Outside the loaded chunks, the object stays in the scene but isn't registered.
  if (!Dunmarl::Engine::PositionToChunk(object.Position()))
    return engine::Log::Warning("Couldn't get chunk in save transform manager");
  Placed().Register(*controller);
  Placed().SaveNow();
}

void SaveTransformsManager::OnGameplayStarted() {
  auto& world = WorldPlayerPrefs::get();
  if (!world.HasString(TRANSFORMS_KEY)) return;
  const WorldRecord<LegacyObjects> old{TRANSFORMS_KEY};
  // The old chunk and id are dropped, as the new record is made from the template, position and
  // rotation. The old format held no scale, so it becomes 1.
  for (const auto& [chunk, objects] : old->transforms)
    for (const auto& [id, object] : objects)
      Placed().Freeze(STModule::MakeRecord(object.prefabName, object.prefabPosition,
                                           object.prefabRotation, engine::vec3(1)));
  // Without this, the next start of play would hand the same objects to the module again.
  world.DeleteKey(TRANSFORMS_KEY);
}
