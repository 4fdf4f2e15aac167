#pragma once

#include "engine/core/object.h"

/// Recolours a machine's models for the enemy's faction, or for the player's if `enemies` is false.
/// Does nothing in an edition without factions.
void PaintForSide(engine::Object& machine, bool enemies);
