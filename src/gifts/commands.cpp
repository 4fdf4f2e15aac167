/*
 * Defines two walkthrough commands: one reads or moves the clock, the other writes a number to the
 * store.
 */
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"

namespace {
using engine::Command, engine::Join, engine::Words;
namespace Clock = engine::Clock;
namespace Store = engine::Store;

Command calendar("calendar", "the seconds since 1970; with HOURS, moves the clock by them",
                 [](const Words& words) {
                   if (words.Count() == 0) return Join(std::int64_t(Clock::UtcNow()));
                   // HOURS of 24 adds 86400 seconds to the current UTC time.
                   Clock::UseSteppedTime(Clock::UtcNow() + words.Number(0) * 3600);
                   return std::string();
                 });
Command remember("remember", "KEY NUMBER: stores the number under the key", [](const Words& words) {
  // The number is stored as an int, so any fraction is dropped.
  Store::Set(words[0], static_cast<int>(words.Number(1)));
  return std::string();
});
}  // namespace
