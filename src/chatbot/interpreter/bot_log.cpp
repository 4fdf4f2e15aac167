/*
 * Collects time-stamped lines in memory and appends them in one go, when maxBufferSize is reached
 * or the log is destroyed, to the file named after the day of that flush.
 */
#include "chatbot/interpreter/bot_log.h"

#include <fstream>

#include "chatbot/interpreter/local_time.h"
#include "engine/core/log.h"

namespace Verbolt {

void BotLog::writeToLog(std::string message) {
  LastLogMessage = std::move(message);
  if (!folder.empty()) buffer_.push_back(LocalTime("%F %T: ") + LastLogMessage);
  // Without a folder the buffer stays empty, so Flush returns at once even if maxBufferSize is 0.
  if (buffer_.size() >= maxBufferSize) Flush();
  if (WrittenToLog) WrittenToLog();
}

void BotLog::Flush() {
  if (buffer_.empty()) return;
  std::error_code ignored;  // if the folder can't be created, writing the file fails below
  std::filesystem::create_directories(folder, ignored);
  std::ofstream file(folder / LocalTime("%Y%m%d.log"), std::ios::app);
  for (const std::string& line : buffer_) file << line << '\n';
  if (!file.flush()) engine::Log::Warning("The talk's log can't be written to ", folder.string());
  buffer_.clear();
}

}  // namespace Verbolt
