/*
 * Defines a developer button that moves the player's object tree between the layers NoClipMode and
 * IgnoreRaycast. Both texts read the current layer, so no separate flag can disagree with it.
 * Without a player they say ON, and a press changes nothing.
 */
#include "framework/devtools/dev_fragment.h"
#include "player/player.h"

namespace {
using engine::Layer::NoClipMode, engine::Layer::IgnoreRaycast;

/// Whether the player collides with things. Developers can switch that off.
bool PlayerIsSolid() {
  const Player* player = Player::get();
  return !player || player->Owner().Layer() != NoClipMode;
}
const States::DevButton colliders{
    80,
    [] { return std::string("Enable Colliders ") + (PlayerIsSolid() ? "ON" : "OFF"); },
    [] {
      if (const Player* player = Player::get())
        player->Owner().SetLayerOfTree(PlayerIsSolid() ? NoClipMode : IgnoreRaycast);
    },
    {},
    [] { return std::string("Enable colliders ") + (PlayerIsSolid() ? "ON" : "OFF"); }};
}  // namespace
