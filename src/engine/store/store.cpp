#include "engine/store/store.h"

#include <algorithm>
#include <bit>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/loop.h"
#include "engine/device.h"
#include "engine/store/store_file.h"

namespace engine::Store {

namespace {
constexpr double SecondsBetweenWrites = 3;
/// The time without new changes after which the file is synced and backed up, which is slow.
constexpr std::chrono::milliseconds IdleBeforeSync(200);

/// Writes changes to the store file on a thread of its own.
class Writer {
 public:
  explicit Writer(std::unique_ptr<StoreFile> file)
      : file_(std::move(file)), thread_([this] { Run(); }) {}
  ~Writer() {
    {
      std::lock_guard lock(mutex_);
      ending_ = true;
    }
    changed_.notify_all();
    thread_.join();
  }

  /// Queues the changes, empties `changes` and returns at once.
  void Write(StoredValues& changes) {
    std::lock_guard lock(mutex_);
    changes.merge(waiting_);  // keeps the newer value of each key
    waiting_ = std::exchange(changes, {});
    ++requested_;
    changed_.notify_all();
  }
  /// Blocks until all queued changes were written. Returns false if that failed.
  bool Wait() {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [&] { return done_ == requested_; });
    return good_;
  }
  bool Failed() {
    std::lock_guard lock(mutex_);
    return !good_;
  }
  /// The number of the last requested write.
  std::uint64_t LastRequest() {
    std::lock_guard lock(mutex_);
    return requested_;
  }
  /// True if the changes of the write with this number are in the file.
  bool IsWritten(std::uint64_t request) {
    std::lock_guard lock(mutex_);
    return good_ && done_ >= request;
  }

 private:
  void Run() {
    std::unique_lock lock(mutex_);
    auto hasWork = [&] { return ending_ || done_ != requested_; };
    for (bool synced = false;;) {
      // Syncing may take long. It waits for an idle moment, so that it doesn't delay a Flush.
      if (!synced && !changed_.wait_for(lock, IdleBeforeSync, hasWork)) {
        lock.unlock();
        file_->SyncAndBackUp();
        lock.lock();
        synced = true;
      }
      changed_.wait(lock, hasWork);
      if (done_ == requested_) return file_->SyncAndBackUp();
      auto changes = std::exchange(waiting_, {});
      auto request = requested_;
      lock.unlock();
      bool good = file_->Write(std::move(changes));
      lock.lock();
      good_ = good;
      done_ = request;
      synced = false;
      changed_.notify_all();
    }
  }

  std::unique_ptr<StoreFile> file_;
  std::mutex mutex_;
  std::condition_variable changed_;
  StoredValues waiting_;
  std::uint64_t requested_ = 0, done_ = 0;  // the numbers of the last requested and finished writes
  bool good_ = true, ending_ = false;
  std::thread thread_;
};

StoredValues values, changes;
std::unique_ptr<Writer> writer;
Repair repair;
int generation;
double lastWrite;
bool writeSoon;
bool inHandler;  // true while a handler of BeforeWriting runs

/// A callback of WhenWritten, and the number of the write that it waits for.
struct Waiting {
  std::function<void()> call;
  std::optional<std::uint64_t> request;  // not set until the next write begins
};
std::vector<Waiting> waitingCalls;

/// The texts that SetLater has postponed, by key.
std::map<std::string, std::function<std::string()>, std::less<>> pendingTexts;

/// The former values of the entries that the running transactions have changed, for a rollback.
std::vector<std::pair<std::string, StoredValue>> undoLog;
int openTransactions;  // nested ones included
bool flushAfterTransaction;

bool Same(const StoredValue& a, const StoredValue& b) {
  if (a.index() != b.index()) return false;
  if (auto* text = std::get_if<StoredText>(&a)) return **text == **std::get_if<StoredText>(&b);
  if (auto* number = std::get_if<float>(&a))
    return std::bit_cast<int>(*number) == std::bit_cast<int>(std::get<float>(b));
  return a == b;
}

void Put(std::string_view key, StoredValue value) {
  if (auto older = pendingTexts.find(key); older != pendingTexts.end()) pendingTexts.erase(older);
  auto entry = values.lower_bound(key);
  bool exists = entry != values.end() && entry->first == key;
  if (exists ? Same(entry->second, value) : value.index() == 0) return;
  if (openTransactions) undoLog.emplace_back(key, exists ? entry->second : StoredValue());
  if (writer) changes.insert_or_assign(std::string(key), value);
  if (value.index() == 0)
    values.erase(entry);
  else if (exists)
    entry->second = std::move(value);
  else
    values.emplace_hint(entry, key, std::move(value));
}

/// Builds the text of a SetLater, if there is one for the key.
void BuildPending(std::string_view key) {
  if (pendingTexts.empty()) return;
  auto found = pendingTexts.find(key);
  if (found == pendingTexts.end()) return;
  const auto text = std::move(found->second);
  pendingTexts.erase(found);  // erased before text() is called, which may read the old value
  Put(key, std::make_shared<const std::string>(text()));
}
void BuildAllPending() {
  while (!pendingTexts.empty()) BuildPending(std::string(pendingTexts.begin()->first));
}

template <class T>
const T* Find(std::string_view key) {
  BuildPending(key);
  auto entry = values.find(key);
  return entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
}

void BeginWriting() {
  lastWrite = Clock::SinceStart();
  writeSoon = false;
  inHandler = true;
  BeforeWriting()();
  inHandler = false;
  BuildAllPending();
  if (!changes.empty() || writer->Failed()) writer->Write(changes);
  for (auto& waiting : waitingCalls)
    if (!waiting.request) waiting.request = writer->LastRequest();
}

void RunWrittenCallbacks() {
  auto ready = std::ranges::stable_partition(waitingCalls, [](const Waiting& waiting) {
    return !waiting.request || !writer->IsWritten(*waiting.request);
  });
  const std::vector<Waiting> calls(std::make_move_iterator(ready.begin()),
                                   std::make_move_iterator(ready.end()));
  // Erased before the callbacks run, because they may add others to the list.
  waitingCalls.erase(ready.begin(), ready.end());
  for (const auto& waiting : calls) Guarded(waiting.call, "Store::WhenWritten");
}

LoopStep writeRegularly(Phase::Show, [] {
  if (writer && !waitingCalls.empty()) RunWrittenCallbacks();
  if (writer && (writeSoon || Clock::SinceStart() - lastWrite >= SecondsBetweenWrites))
    BeginWriting();
});
LoopStep close(Phase::Reset, Close);
}  // namespace

bool Open() {
  Close();
  auto file = std::make_unique<StoreFile>(Device::DataFolder() + "/store.db");
  ++generation;
  if (!file->Open(values, repair)) return false;
  writer = std::make_unique<Writer>(std::move(file));
  lastWrite = Clock::SinceStart();
  return true;
}

const Repair& LastRepair() { return repair; }

void Close() {
  Flush();
  writer.reset();
  repair = {};
  ++generation;
  values.clear();
  changes.clear();
  pendingTexts.clear();
  waitingCalls.clear();
}

int Generation() { return generation; }

int GetInt(std::string_view key, int orElse) {
  auto* value = Find<int>(key);
  return value ? *value : orElse;
}
float GetFloat(std::string_view key, float orElse) {
  auto* value = Find<float>(key);
  return value ? *value : orElse;
}
std::string GetText(std::string_view key, std::string_view orElse) {
  auto* value = Find<StoredText>(key);
  return value ? **value : std::string(orElse);
}
bool Has(std::string_view key) {
  BuildPending(key);
  return values.find(key) != values.end();
}

std::vector<std::string> Keys(std::string_view prefix) {
  BuildAllPending();
  std::vector<std::string> keys;
  for (auto entry = values.lower_bound(prefix);
       entry != values.end() && entry->first.starts_with(prefix); ++entry)
    keys.push_back(entry->first);
  return keys;
}

void Set(std::string_view key, int value) { Put(key, value); }
void Set(std::string_view key, float value) { Put(key, value); }
void Set(std::string_view key, std::string text) {
  Put(key, std::make_shared<const std::string>(std::move(text)));
}
void SetLater(std::string_view key, std::function<std::string()> text) {
  if (openTransactions) return Set(key, text());  // not postponed, so that a rollback can undo it
  pendingTexts.insert_or_assign(std::string(key), std::move(text));
}
void Delete(std::string_view key) { Put(key, {}); }
void DeleteAll(std::string_view prefix) {
  for (const auto& key : Keys(prefix)) Delete(key);
}

void WriteSoon() { writeSoon = true; }
void WhenWritten(std::function<void()> call) { waitingCalls.push_back({std::move(call), {}}); }
bool LastWriteFailed() { return writer && writer->Failed(); }

bool Flush() {
  if (!writer) return false;
  if (inHandler) return true;
  if (openTransactions) {
    flushAfterTransaction = true;
    return true;
  }
  BeginWriting();
  return writer->Wait();
}

Event<>& BeforeWriting() {
  static Event<> event;
  return event;
}

void Transaction(const std::function<void()>& writes) {
  BuildAllPending();
  std::size_t start = undoLog.size();
  auto end = [] {
    if (--openTransactions) return;
    undoLog.clear();
    if (std::exchange(flushAfterTransaction, false)) Flush();
  };
  ++openTransactions;
  try {
    writes();
  } catch (...) {
    std::vector undo(undoLog.begin() + start, undoLog.end());
    for (auto entry = undo.rbegin(); entry != undo.rend(); ++entry)
      Put(entry->first, entry->second);
    end();
    throw;
  }
  end();
}

}  // namespace engine::Store
