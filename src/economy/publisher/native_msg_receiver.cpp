/*
 * Keeps one handler per key and runs it when the native side sends a message with that key. A
 * handler stays registered after it has run, unless it removes itself.
 */
#include <map>

#include "economy/publisher/platform.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Tolvane {

namespace {
// The map is created on first use, so even static initializers can register handlers.
std::map<std::string, NativeMsgReceiver::Handler>& Handlers() {
  static std::map<std::string, NativeMsgReceiver::Handler> handlers;
  return handlers;
}
}  // namespace

// An existing handler is kept, not replaced.
bool NativeMsgReceiver::AddEvent(const std::string& key, Handler handler) {
  return !key.empty() && Handlers().try_emplace(key, std::move(handler)).second;
}

bool NativeMsgReceiver::RemoveEvent(const std::string& key) { return Handlers().erase(key) > 0; }

bool NativeMsgReceiver::HasEvent(const std::string& key) { return Handlers().contains(key); }

bool NativeMsgReceiver::MsgProcess(const std::string& key) {
  if (!HasEvent(key)) {
    engine::Log::Warning("Nothing waits for the native message \"", key, "\"");
    return false;
  }
  const Handler handler = Handlers().at(key);  // a copy, since the handler may remove itself
  return engine::Guarded([&] { handler(key); }, "The handler of a native message");
}

}  // namespace Tolvane
