// Emails that the player writes in a mail program, such as to the game's support.
#pragma once

#include <string>

namespace engine {

/// Opens a draft in the player's mail program. Logs the reason and returns false if that fails.
bool ComposeEmail(const std::string& address, const std::string& subject, const std::string& text);

}  // namespace engine
