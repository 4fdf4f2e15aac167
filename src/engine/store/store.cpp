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
constexpr std::chrono::milliseconds QuietBeforeSettling(200);

/// Brings changes to the file on a thread of its own.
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

  /// Takes the changes over, and returns at once.
  void Write(StoredValues& changes) {
    std::lock_guard lock(mutex_);
    changes.merge(waiting_);  // newer ones win
    waiting_ = std::exchange(changes, {});
    ++asked_;
    changed_.notify_all();
  }
  /// Whether all is written, once the thread is through.
  bool Wait() {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [&] { return done_ == asked_; });
    return good_;
  }
  bool Failed() {
    std::lock_guard lock(mutex_);
    return !good_;
  }
  /// The number of the last writing that was asked for.
  std::uint64_t Asked() {
    std::lock_guard lock(mutex_);
    return asked_;
  }
  /// What this writing was to bring to the file is there.
  bool IsThrough(std::uint64_t writing) {
    std::lock_guard lock(mutex_);
    return good_ && done_ >= writing;
  }

 private:
  void Run() {
    std::unique_lock lock(mutex_);
    auto called = [&] { return ending_ || done_ != asked_; };
    for (bool settled = false;;) {
      // It may take long; a flush that follows closely should not have to wait for it.
      if (!settled && !changed_.wait_for(lock, QuietBeforeSettling, called)) {
        lock.unlock();
        file_->Settle();
        lock.lock();
        settled = true;
      }
      changed_.wait(lock, called);
      if (done_ == asked_) return file_->Settle();
      auto changes = std::exchange(waiting_, {});
      auto now = asked_;
      lock.unlock();
      bool good = file_->Write(std::move(changes));
      lock.lock();
      good_ = good;
      done_ = now;
      settled = false;
      changed_.notify_all();
    }
  }

  std::unique_ptr<StoreFile> file_;
  std::mutex mutex_;
  std::condition_variable changed_;
  StoredValues waiting_;
  std::uint64_t asked_ = 0, done_ = 0;
  bool good_ = true, ending_ = false;
  std::thread thread_;
};

StoredValues values, changes;
std::unique_ptr<Writer> writer;
Repair repair;
int generation;
double lastWrite;
bool writeSoon, telling;

struct Waiting {
  std::function<void()> call;
  std::optional<std::uint64_t> writing;  // none: the next one
};
std::vector<Waiting> waitingCalls;

std::map<std::string, std::function<std::string()>, std::less<>> unmade;  // texts set for later

/// What the entries were before the writes of the running groups.
std::vector<std::pair<std::string, StoredValue>> before;
int groups;
bool flushAfterGroups;

bool Same(const StoredValue& a, const StoredValue& b) {
  if (a.index() != b.index()) return false;
  if (auto* text = std::get_if<StoredText>(&a)) return **text == **std::get_if<StoredText>(&b);
  if (auto* number = std::get_if<float>(&a))
    return std::bit_cast<int>(*number) == std::bit_cast<int>(std::get<float>(b));
  return a == b;
}

void Put(std::string_view key, StoredValue value) {
  if (auto older = unmade.find(key); older != unmade.end()) unmade.erase(older);
  auto entry = values.lower_bound(key);
  bool exists = entry != values.end() && entry->first == key;
  if (exists ? Same(entry->second, value) : value.index() == 0) return;
  if (groups) before.emplace_back(key, exists ? entry->second : StoredValue());
  if (writer) changes.insert_or_assign(std::string(key), value);
  if (value.index() == 0)
    values.erase(entry);
  else if (exists)
    entry->second = std::move(value);
  else
    values.emplace_hint(entry, key, std::move(value));
}

void Make(std::string_view key) {
  if (unmade.empty()) return;
  auto found = unmade.find(key);
  if (found == unmade.end()) return;
  const auto text = std::move(found->second);
  unmade.erase(found);  // it may read the text before
  Put(key, std::make_shared<const std::string>(text()));
}
void MakeAll() {
  while (!unmade.empty()) Make(std::string(unmade.begin()->first));
}

template <class T>
const T* Find(std::string_view key) {
  Make(key);
  auto entry = values.find(key);
  return entry == values.end() ? nullptr : std::get_if<T>(&entry->second);
}

void BeginWriting() {
  lastWrite = Clock::SinceStart();
  writeSoon = false;
  telling = true;
  BeforeWriting()();
  telling = false;
  MakeAll();
  if (!changes.empty() || writer->Failed()) writer->Write(changes);
  for (auto& waiting : waitingCalls)
    if (!waiting.writing) waiting.writing = writer->Asked();
}

void CallWhoWaited() {
  auto ready = std::ranges::stable_partition(waitingCalls, [](const Waiting& waiting) {
    return !waiting.writing || !writer->IsThrough(*waiting.writing);
  });
  const std::vector<Waiting> calls(std::make_move_iterator(ready.begin()),
                                   std::make_move_iterator(ready.end()));
  waitingCalls.erase(ready.begin(), ready.end());  // a call may wait for the next
  for (const auto& waiting : calls) Guarded(waiting.call, "What waited for the disk");
}

LoopStep writeNowAndThen(Phase::Show, [] {
  if (writer && !waitingCalls.empty()) CallWhoWaited();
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
  unmade.clear();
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
  Make(key);
  return values.find(key) != values.end();
}

std::vector<std::string> Keys(std::string_view prefix) {
  MakeAll();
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
  if (groups) return Set(key, text());  // which may be taken back
  unmade.insert_or_assign(std::string(key), std::move(text));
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
  if (telling) return true;
  if (groups) {
    flushAfterGroups = true;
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
  MakeAll();
  std::size_t start = before.size();
  auto end = [] {
    if (--groups) return;
    before.clear();
    if (std::exchange(flushAfterGroups, false)) Flush();
  };
  ++groups;
  try {
    writes();
  } catch (...) {
    std::vector undo(before.begin() + start, before.end());
    for (auto entry = undo.rbegin(); entry != undo.rend(); ++entry)
      Put(entry->first, entry->second);
    end();
    throw;
  }
  end();
}

}  // namespace engine::Store
