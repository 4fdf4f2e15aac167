// Plays the game from a script with one command on each line:
//
//   wait for screen States.TitleState
//   press start
//   hold W 2                      # seconds
//   expect object Player is active
//   picture /tmp/walk.png
//
// The clock is stepped, so a minute of play takes only as long as computing its frames.
#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Runs a script against the running game and prints the commands' answers to standard output. If a
/// command fails, it reports the line and returns false.
bool Walk(std::string_view script, const std::string& name);

}  // namespace engine
