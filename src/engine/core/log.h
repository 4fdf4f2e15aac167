// The game's log. Lines go to standard error and to all listeners.
#pragma once

#include <functional>
#include <sstream>
#include <string>

namespace engine {

enum class LogLevel { Error, Assert, Warning, Log, Exception };

/// Joins the printed forms of its arguments.
template <class... Parts>
std::string Join(const Parts&... parts) {
  std::ostringstream out;
  (out << ... << parts);
  return std::move(out).str();
}

namespace Log {
using Listener = std::function<void(LogLevel, const std::string&)>;

/// Logs a line. It may be called from any thread.
void Write(LogLevel level, const std::string& text);
/// Adds a listener, which is called on the thread that logs. Returns an id for StopListening.
int Listen(Listener listener);
void StopListening(int id);

template <class... Parts>
void Info(const Parts&... parts) {
  Write(LogLevel::Log, Join(parts...));
}
template <class... Parts>
void Warning(const Parts&... parts) {
  Write(LogLevel::Warning, Join(parts...));
}
template <class... Parts>
void Error(const Parts&... parts) {
  Write(LogLevel::Error, Join(parts...));
}
}  // namespace Log

}  // namespace engine
