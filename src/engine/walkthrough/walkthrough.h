// Plays the game from a text, one command a line:
//
//   wait for screen States.TitleState
//   press start
//   hold W 2                      # seconds
//   expect object Player is active
//   picture /tmp/walk.png
//
// Time is stepped: a minute of play takes as long as its frames take to compute.
#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Runs a script on the game that is going. What commands answer goes to standard output. False,
/// with a message that names the line, when one fails.
bool Walk(std::string_view script, const std::string& name);

}  // namespace engine
