#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Verbolt {

/// The interpreter's own log, for people who write rules. It holds what was typed, so it goes to a
/// file only on request, and never to the game's log.
class BotLog {
 public:
  /// The folder for the log files, one for each day. With an empty path, no file is written.
  std::filesystem::path folder;
  /// The number of lines that are collected before they are appended to the file.
  std::size_t maxBufferSize = 64;

  std::string LastLogMessage;
  /// Called after each message, also when no file is written.
  std::function<void()> WrittenToLog;

  ~BotLog() { Flush(); }
  void writeToLog(std::string message);

 private:
  void Flush();

  std::vector<std::string> buffer_;
};

}  // namespace Verbolt
