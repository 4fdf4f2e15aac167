#include "worlds/storage/save_transforms_manager.h"

#include "common/core/json.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(SaveTransform)
REGISTER_COMPONENT(SaveTransformsManager)

namespace {
STModule& Placed() { return *Common::Managers::Manager::Get<STManager>().Module("placed-things"); }

struct OldThing {
  std::string prefabName;
  engine::vec3 prefabPosition{0};
  engine::quat prefabRotation = engine::NoTurn;
  DESCRIBE(OldThing, void, prefabName, prefabPosition, prefabRotation)
};
struct OldThings {
  std::map<std::string, std::map<std::string, OldThing>> transforms;  // by chunk, then by id
  DESCRIBE(OldThings, void, transforms)
};
}  // namespace

void SaveTransform::Remember(Common::Model::Settings& record) const {
  record.SetInt("block", block_);
}
void SaveTransform::Recall(const Common::Model::Settings& record) {
  const auto block = static_cast<std::uint16_t>(record.GetInt("block", Dunmarl::NotLoaded));
  for (auto* part : Owner().GetAllInChildren<MadeFromBlock>()) part->InitAfterSpawnByPlayer(block);
}

void SaveTransformsManager::Init() {
  Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
}

void SaveTransformsManager::RegisterTransform(engine::Object& object) {
  auto* thing = object.Get<SaveTransform>();
  if (!thing) return;
  if (!Dunmarl::Engine::PositionToChunk(object.Position()))
    return engine::Log::Warning("Couldn't get chunk in save transform manager");
  Placed().Register(*thing);
  Placed().SaveNow();
}

void SaveTransformsManager::OnGameplayStarted() {
  auto& world = WorldPlayerPrefs::get();
  if (!world.HasString(TRANSFORMS_KEY)) return;
  const WorldRecord<OldThings> old{TRANSFORMS_KEY};
  for (const auto& [chunk, things] : old->transforms)
    for (const auto& [id, thing] : things)
      Placed().Freeze(STModule::MakeRecord(thing.prefabName, thing.prefabPosition,
                                           thing.prefabRotation, engine::vec3(1)));
  world.DeleteKey(TRANSFORMS_KEY);
}
