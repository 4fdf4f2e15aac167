#pragma once

#include "engine/core/object.h"

/// A machine gets the colours of the player's side, or of the one against him. Where there are no
/// sides it stays as it is.
void PaintForSide(engine::Object& machine, bool enemies);
