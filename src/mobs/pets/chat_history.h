#pragma once

#include <string>
#include <vector>

#include "engine/core/describe.h"

/// One line of a chat between the player and a person.
struct RememberedChatMessage {
  bool player = false;  // true if the player said it, false if the person did
  std::string message;
  DESCRIBE(RememberedChatMessage, void, player, message)
};

/// The last lines of the chat with one person.
struct ChatHistory {
  static constexpr std::size_t MaxLines = 20;

  /// Appends the line, and drops the oldest one if there are too many.
  void Add(RememberedChatMessage line) {
    lines.push_back(std::move(line));
    if (lines.size() > MaxLines) lines.erase(lines.begin());
  }

  /// Removes the player's lines that don't fit, and the answers to them.
  template <class Fits>
  void Keep(const Fits& fits) {
    std::vector<RememberedChatMessage> kept;
    bool isKept = false;
    for (RememberedChatMessage& line : lines) {
      if (line.player) isKept = fits(line.message);
      if (isKept) kept.push_back(std::move(line));
    }
    lines = std::move(kept);
  }

  std::vector<RememberedChatMessage> lines;  // the chat's remembered lines, the oldest first
};
