/*
 * Prints each line to standard error and then hands it to the listeners, all under one lock, so
 * lines from different threads don't mix.
 */
#include "engine/core/log.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace engine::Log {

namespace {
// Recursive, because Write holds it while listeners run, and these may log, too.
std::recursive_mutex mutex;
std::map<int, Listener>& Listeners() {
  static std::map<int, Listener> listeners;
  return listeners;
}
int lastListener = 0;
}  // namespace

void Write(LogLevel level, const std::string& text) {
  constexpr const char* names[] = {"error: ", "assert: ", "warning: ", "", "exception: "};
  std::lock_guard lock(mutex);
  std::fprintf(stderr, "%s%s\n", names[static_cast<int>(level)], text.c_str());
  // A copy, so a listener that removes itself doesn't disturb the loop.
  auto listeners = Listeners();
  for (const auto& [id, listener] : listeners) listener(level, text);
}

int Listen(Listener listener) {
  std::lock_guard lock(mutex);
  Listeners()[++lastListener] = std::move(listener);
  return lastListener;
}

void StopListening(int id) {
  std::lock_guard lock(mutex);
  Listeners().erase(id);
}

}  // namespace engine::Log
