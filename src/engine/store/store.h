// The save game and preferences, which the game remembers from run to run: integers, floats and
// texts under text keys.
//
//   int coins = Store::GetInt("coins", 100);      // 100 as long as nothing is stored
//   Store::Set("coins", coins + 5);               // to be read at once, on disk soon after
//   Store::Transaction([&] { SaveChunks(); SavePlayer(); });
//
// All reads come from memory. Changes are written in the background: every few seconds, at a Flush
// and when the store is closed. Everything set within one frame reaches the disk atomically unless
// a Flush comes in between, so a killed game finds a consistent state. In the middle of an action,
// such as a trade or digging a block, call WriteSoon instead of Flush.
//
// Before Open, and while writes to the disk fail, the store works from memory alone. Use it only
// from the main thread.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
template <class... Arguments>
class Event;
}

namespace engine::Store {

/// Reads store.db in the data folder, or creates it. Returns false if another running game has the
/// file; the caller should then quit, since nothing would be saved. All other errors are logged,
/// and the game can go on.
[[nodiscard]] bool Open();
/// The result of repairing a damaged file at the last Open. The store then holds what could be read
/// from the file, completed from the backup copy, which is rarely more than a second behind.
struct Repair {
  bool needed = false;
  bool complete = false;              // true if the repair lost no data
  std::vector<std::string> outdated;  // keys restored from an older backup, so perhaps out of date
};
const Repair& LastRepair();
/// Closes the store: writes pending changes to disk and drops all values from memory. Loop::Reset
/// calls this, too.
void Close();

/// A counter that rises with each Open and Close, so that caches of stored values can tell that
/// they are stale.
int Generation();

/// The integer stored under the key; `orElse` if there is none, or if the key was last set to a
/// float or a text.
int GetInt(std::string_view key, int orElse = 0);
float GetFloat(std::string_view key, float orElse = 0);
std::string GetText(std::string_view key, std::string_view orElse = {});
bool Has(std::string_view key);
/// The keys that begin with `prefix`, sorted.
std::vector<std::string> Keys(std::string_view prefix);

void Set(std::string_view key, int value);
void Set(std::string_view key, float value);
void Set(std::string_view key, std::string text);  // any bytes, of any size
/// Sets a text that changes often and is expensive to build. The callback runs only when the key is
/// read or written to disk, so setting it again is cheap.
void SetLater(std::string_view key, std::function<std::string()> text);
void Delete(std::string_view key);
void DeleteAll(std::string_view prefix);

/// Requests a background write at the end of this frame, without blocking.
void WriteSoon();
/// Runs the callback in a later frame, once everything set so far is safely on disk. Use it to
/// confirm something to the outside, such as a purchase. The callback is dropped if the store
/// closes first.
void WhenWritten(std::function<void()> call);
/// True if the last write to the disk failed. The changes stay in memory, and each later write
/// tries again.
bool LastWriteFailed();
/// Blocks until everything set so far would survive a crash of the game; a power cut may still lose
/// the last second. Returns false if the write fails; it is tried again later.
bool Flush();

/// Raised just before changes are written to disk. A record that changes too often to be set each
/// time can be set from here. A Flush inside the handler does nothing.
Event<>& BeforeWriting();

/// Runs `writes` as a transaction: all of its changes are stored, or none. A Flush inside it is
/// deferred to the end. An exception rolls the changes back and is rethrown.
void Transaction(const std::function<void()>& writes);

}  // namespace engine::Store
