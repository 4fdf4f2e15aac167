/*
 * Provides the `drive` command. Without words it reports on the vehicle being driven; with a
 * template name it spawns that object, looks for a VehicleController in it and seats the player
 * there. Failures are thrown as exceptions, and success returns an empty text.
 */
#include "combat/health.h"
#include "engine/walkthrough/command.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
using engine::Words;

std::string Describe(const VehicleController& vehicle) {
  const engine::vec3 speed = vehicle.body().Velocity();
  const auto* health = vehicle.Owner().Get<Health>();
  // Up().y is 1 for a level vehicle, 0 on its side and -1 on its roof; hp 0 also stands for a
  // vehicle without Health.
  return engine::Join(vehicle.Owner().Name(), " speed ", glm::length(speed), " upright ",
                      vehicle.Owner().Up().y, " hp ", health ? health->hp() : 0);
}

const engine::Command commands[] = {
    {"drive",
     "tells the vehicle that the player drives, or none; or: TEMPLATE, such as vehicles/Car/Car, "
     "spawns it and seats the player in it",
     [](const Words& words) -> std::string {
       if (words.Count() == 0) {
         const auto* vehicle = VehicleController::Driven();
         return vehicle ? Describe(*vehicle) : "none";
       }
       const Player* player = Player::get();
       if (!player) throw std::runtime_error("there is no player");
       auto* object = engine::Instantiate(words[0]);
       auto* vehicle = object ? object->GetInChildren<VehicleController>() : nullptr;
       if (!vehicle) throw std::runtime_error("that is no vehicle");
       const engine::Object& body = player->Owner();
       vehicle->BeginAt(body.Position() + body.Forward() * 3.0f, body.Angles().y);
       return "";
     }},
};
}  // namespace
