// What a walkthrough can do with the player's hands.
#include "engine/walkthrough/command.h"
#include "player/hover/camera_events_sender.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::ExampleInventory;
using engine::Words;

const engine::Command commands[] = {
    {"aim", "the place of the block that the player aims at, or none",
     [](const Words&) -> std::string {
       const auto* hands = engine::FindFirst<CameraEventsSender>();
       if (!hands || !hands->raycastHitInfo().voxelHit) return "none";
       return engine::Value<engine::vec3>::Print(hands->raycastHitInfo().voxelHit.Position());
     }},
    {"held", "the id of the block in the player's hand; or: BLOCK takes another one",
     [](const Words& words) -> std::string {
       if (words.Count() == 0) return std::to_string(ExampleInventory::HeldBlock);
       ExampleInventory::HeldBlock = static_cast<std::uint16_t>(words.Number(0));
       return "";
     }},
};
}  // namespace
