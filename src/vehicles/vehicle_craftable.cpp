/*
 * Summons a vehicle from the crafting menu and carries its state from one summon to the next.
 * OnUseAction makes the checks that can refuse with a message, then Bring moves the existing
 * vehicle or spawns one, and the player is seated in it. Bring puts the id on the VehicleCraftable
 * of the vehicle it returns, which needn't be the one that was used. OnLeave later needs that id
 * to save the hit points or lower the inventory count, and the next spawn reads those hit points
 * back.
 */
#include "vehicles/vehicle_craftable.h"

#include <map>

#include "combat/health.h"
#include "common/core/fill_in.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "ports/placed_objects.h"
#include "screens/play/play.h"
#include "screens/popups/toast_manager.h"
#include "vehicles/vehicle_controller.h"

REGISTER_COMPONENT(VehicleCraftable)

using engine::Object;

namespace {
constexpr const char* CRAFTABLE = "craftable";

/// The game time from which each craftable, by its id, can be summoned again. It isn't stored.
std::map<int, double> spawnCooldownTimer;
const engine::LoopStep reset(engine::Phase::Reset, [] { spawnCooldownTimer.clear(); });

std::string Text(const std::string& key, const std::string& english) {
  return Common::Managers::TranslationsManager::GetText(key, english);
}
void ShowMessage(const std::string& text) {
  constexpr float Seconds = 3;
  Common::Managers::Manager::Get<ToastManager>().ShowToast(text, Seconds);
}

/// Finds the vehicle with that template anywhere in this world. If its chunk isn't loaded, the
/// vehicle is respawned.
Object* FindInWorld(const std::string& prefabName) {
  for (auto* stored : engine::FindAll<STController>())
    if (stored->PrefabName() == prefabName) return &stored->Owner();
  STModule* module = Common::Managers::Manager::Get<STManager>().Module("placed-things");
  bool found = false;
  // Accepts the first matching record only. Once found is true the rest are rejected, so two
  // stored vehicles of one template don't both come back.
  const auto respawned = module->Return([&](const auto& record) {
    const auto name = record.strings.find(STModule::NAME);
    return !found && (found = name != record.strings.end() && name->second == prefabName);
  });
  return respawned.empty() ? nullptr : respawned.front();
}
}  // namespace

void VehicleCraftable::OnUseAction(int craftableId) {
  const auto* original = Owner().GetInParents<VehicleController>();
  const auto* stored = Owner().GetInParents<STController>();
  const Player* player = Player::get();
  if (!original || !stored || !player) return;
  const std::string prefabName = stored->PrefabName(), word = kind == "heli" ? "helicopter" : kind;
  // An id without an entry reads as 0 and so doesn't have to wait. With a spawnCd of 30 and a
  // summon at 100 the entry is 130, so at 112 the wait is 18.
  const double wait = spawnCooldownTimer[craftableId] - engine::Clock::Time();
  if (wait > 0) {
    return ShowMessage(Common::Utils::FillIn(
        Text(kind + ".spawn.colldown", "You must wait {0}sec to use this " + word),
        std::to_string(engine::RoundToInt(float(wait)))));
  }
  // Bring would move this vehicle away with the player still in it. A vehicle of another template
  // passes, because VehicleActivate leaves it first.
  if (const auto* driven = VehicleController::Driven(); driven && WouldBring(driven->Owner()))
    return ShowMessage(engine::Utf::ToUpper(
        Text("has." + kind + ".already", "Leave your current " + word + " first!")));
  const auto position = original->FreePositionNear(player->Feet());
  if (!position)
    return ShowMessage(engine::Utf::ToUpper(
        original->isWaterVehicle()
            ? Text(kind + ".spawn.on.land", "You must be in water to use " + word)
            : Text("vehicle.no.room", "There is no room for it here")));

  States::ReturnToPlay();
  VehicleController* vehicle =
      Bring(prefabName, craftableId, *position, player->Owner().Angles().y);
  if (!vehicle) return;
  // Set only after Bring has returned a vehicle, so a failed summon starts no cooldown.
  if (spawnCd > 0) spawnCooldownTimer[craftableId] = engine::Clock::Time() + spawnCd;
  vehicle->VehicleActivate();
}

VehicleController* VehicleCraftable::Bring(const std::string& prefabName, int craftableId,
                                           engine::vec3 position, float yaw) {
  Object* object = FindInWorld(prefabName);
  const bool isNew = !object;
  if (isNew) object = engine::Instantiate(prefabName);
  auto* self = object ? object->GetInChildren<VehicleCraftable>() : nullptr;
  if (!self) return nullptr;
  object->SetPosition(position);
  object->SetAngles({0, yaw, 0});
  if (auto* body = object->Get<engine::Body>()) {  // stops the vehicle, which may have been moving
    body->SetVelocity(engine::vec3(0));
    body->SetAngularVelocity(engine::vec3(0));
  }
  // Must come before KeyOfHp below, because the key contains the id.
  self->id_ = craftableId;
  if (isNew) {
    // Only a new vehicle takes the saved hit points; one found in the world keeps its current
    // ones. The key is deleted after use, so a later spawn can't read an old value.
    auto& world = WorldPlayerPrefs::get();
    const std::string key = self->KeyOfHp();
    if (auto* health = object->GetInChildren<Health>(); health && world.HasFloat(key))
      health->SetHp(world.GetFloat(key));
    world.DeleteKey(key);
    Dunmarl::PlacedObjects::get().RegisterTransform(*object);
  }
  return object->GetInChildren<VehicleController>();
}

bool VehicleCraftable::WouldBring(const Object& object) const {
  const auto *own = Owner().GetInParents<STController>(),
             *other = object.GetInParents<STController>();
  return own && other && own->PrefabName() == other->PrefabName();
}

// For example, kind "heli" and id 12 give "heli12". OnLeave writes under this key and Bring reads
// it, so both need the same id.
std::string VehicleCraftable::KeyOfHp() const { return kind + std::to_string(id_); }

void VehicleCraftable::Remember(Common::Model::Settings& record) const {
  record.SetInt(CRAFTABLE, id_);
}
void VehicleCraftable::Recall(const Common::Model::Settings& record) {
  // A record without an id gives -1, for which OnLeave does nothing.
  id_ = record.GetInt(CRAFTABLE, -1);
}

void VehicleCraftable::OnLeave(Leaving how) {
  if (id_ < 0) return;
  const auto* health = Owner().GetInParents<Health>();
  // Taking the vehicle saves its hit points and leaves the count alone. Destroying it saves none
  // and removes one from the count, unless that is already 0.
  if (how == Leaving::Taken && health) WorldPlayerPrefs::get().SetFloat(KeyOfHp(), health->hp());
  PlayerItems& bag = PlayerData::get().playerItems;
  if (how == Leaving::Destroyed && bag.GetCraftableCount(id_) > 0) bag.AddCraftable(id_, -1);
}
