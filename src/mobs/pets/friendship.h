#pragma once

#include <functional>

class HumanMob;

/// Opens the popup that asks whether the player wants to be friends with the person. `accepted` is
/// called if the player says yes.
void ProposeFriendship(const HumanMob& person, std::function<void()> accepted);
