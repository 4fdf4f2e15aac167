// The test-script commands for aiming and for the block in the hand.
#include "engine/walkthrough/command.h"
#include "player/hover/camera_events_sender.h"
#include "voxel/core/engine.h"

namespace {
using Dunmarl::ExampleInventory;
using engine::Words;

// Both commands work on the state that play itself uses: the sender's latest aim, and the
// HeldBlock that HoverActionsConnector::OnVoxelPlace reads when it places a block.
const engine::Command commands[] = {
    {"aim", "tells the position of the block that the player aims at, or none",
     [](const Words&) -> std::string {
       const auto* sender = engine::FindFirst<CameraEventsSender>();
       // A missing sender and an aim that hits no block give the same answer, so a script can't
       // tell them apart.
       if (!sender || !sender->raycastHitInfo().voxelHit) return "none";
       return engine::Value<engine::vec3>::Print(sender->raycastHitInfo().voxelHit.Position());
     }},
    {"held", "tells the id of the block in the hand; or: BLOCK, takes that block",
     [](const Words& words) -> std::string {
       if (words.Count() == 0) return std::to_string(ExampleInventory::HeldBlock);
       ExampleInventory::HeldBlock = static_cast<std::uint16_t>(words.Number(0));
       return "";
     }},
};
}  // namespace
