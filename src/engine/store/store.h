// The save game and preferences, which the game remembers from run to run: integers, floats and
// texts under text keys.
//
//   int coins = Store::GetInt("coins", 100);      // 100 as long as nothing is stored
//   Store::Set("coins", coins + 5);               // to be read at once, on disk soon after
//   Store::Together([&] { SaveChunks(); SavePlayer(); });
//
// Everything is answered from memory. Changes are written in the background: at least every few
// seconds, at a Flush and when the store is closed. What is set within one frame reaches the disk
// as a whole unless a Flush comes between, so a game that is killed finds a state that existed.
// In the middle of things, such as a trade or a blow at a block, ask for WriteSoon instead.
//
// Until Open, and while the disk refuses, the store works from memory alone. For the main thread.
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

/// Reads store.db of the data folder, or begins a new one. False when another running game uses
/// it: the caller should end then, since nothing would be kept. All other trouble is logged, and
/// the game can go on.
[[nodiscard]] bool Open();
/// What came of a damaged file at the last Open. What could be read of it is there, and so is what
/// a copy held, which is kept beside it and hardly ever a second behind.
struct Repair {
  bool needed = false;
  bool complete = false;              // nothing is missing
  std::vector<std::string> outdated;  // else: keys of what may have been newer
};
const Repair& LastRepair();
/// Writes what is left and forgets everything. Loop::Reset does it too.
void Close();

/// Another number after each Open and Close: what was read before may be out of date.
int Generation();

/// An entry has the type it was last set with; asked for as another one, it is as if absent.
int GetInt(std::string_view key, int orElse = 0);
float GetFloat(std::string_view key, float orElse = 0);
std::string GetText(std::string_view key, std::string_view orElse = {});
bool Has(std::string_view key);
/// The keys that begin with `prefix`, sorted.
std::vector<std::string> Keys(std::string_view prefix);

void Set(std::string_view key, int value);
void Set(std::string_view key, float value);
void Set(std::string_view key, std::string text);  // any bytes, of any size
/// For a text that changes often and takes long to make: it is made when somebody asks for it or
/// when it is written. Until then, setting it again costs nothing.
void SetLater(std::string_view key, std::function<std::string()> text);
void Delete(std::string_view key);
void DeleteAll(std::string_view prefix);

/// Writes in the background when this frame is over, and keeps nobody waiting.
void WriteSoon();
/// Calls it in a later frame, when everything set so far outlives the game: for who must tell
/// somebody outside only what can't be forgotten here. Never, if the store is closed before.
void WhenWritten(std::function<void()> call);
/// The disk refused the last time. All is kept in memory, and each writing tries again.
bool Refused();
/// Returns when everything set so far outlives the game, however it ends; a loss of power may
/// still take the last second. False when the disk refuses: it will be tried again.
bool Flush();

/// Told whenever changes are about to go to the disk. Whoever keeps a record that changes too often
/// to be set each time sets it then, and loses no more than others do. A Flush in it does nothing.
Event<>& BeforeWriting();

/// Makes the writes inside one whole: all of them are stored or none. A Flush inside waits for the
/// end. An exception takes them back and is passed on.
void Together(const std::function<void()>& writes);

}  // namespace engine::Store
