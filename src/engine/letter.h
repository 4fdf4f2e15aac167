#pragma once

#include <string>

namespace engine {

/// Opens a letter in the player's mail program, for him to send. False, after a message, if that
/// isn't possible.
bool WriteLetter(const std::string& address, const std::string& subject, const std::string& text);

}  // namespace engine
