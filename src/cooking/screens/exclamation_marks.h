// Badges that point at something new. Each is shown once in a player's life.
#pragma once

#include <string>

#include "engine/core/object.h"

namespace ExclamationMarkController {

/// On the upper edge of a widget, until it is cleared or the widget goes. None if this key was ever
/// shown before.
engine::Object* ShowExclamationMark(const std::string& key, engine::Object& parent);
/// One that nobody remembers.
engine::Object& CreateMark(engine::Object& parent);
/// The player has seen what they point at.
void ClearMarksWithKey(const std::string& key);

}  // namespace ExclamationMarkController
