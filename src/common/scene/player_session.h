#pragma once

#include <string>

namespace Common::Utils {

/// Counts how often the game was started, from 1.
struct PlayerSession {
  static constexpr const char* SESSION_NO_ID = "playerSessionNo";
  static int GetSessionNo();
  static void IncrementSessionNo();
};

/// An id of this installation, used in the ids of its worlds.
struct PlayerId {
  static std::string GetId();
};

}  // namespace Common::Utils
