// Badges that point at something new. The store remembers their keys, so each is shown only once.
#pragma once

#include <string>

#include "engine/core/object.h"

namespace ExclamationMarkController {

/// Puts a badge on the upper edge of a widget, and returns it. Returns null if this key was ever
/// shown before.
engine::Object* ShowExclamationMark(const std::string& key, engine::Object& parent);
/// Puts an exclamation mark on the widget `parent` and returns it. Unlike ShowExclamationMark, it
/// doesn't record that the mark was shown.
engine::Object& CreateMark(engine::Object& parent);
/// Destroys the badges that were shown with this key.
void ClearMarksWithKey(const std::string& key);

}  // namespace ExclamationMarkController
