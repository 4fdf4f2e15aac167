/*
 * Tests a key-value store that works in memory and saves to an SQLite file. Tests change values,
 * then flush, close or reopen the store, and compare what it returns with what is on the disk. The
 * later parts damage the file, fill the disk or kill a writing process, and check that the store
 * keeps or restores what it had saved. The store and its data folder are global, so the fixture
 * sets the folder before a test opens the store, and closes the store before it deletes the
 * folder.
 */
#include "engine/store/store.h"

#include <fcntl.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "engine/device.h"
#include "tests/engine/fixture.h"
#include "tests/engine/victim.h"
#include "tests/folder.h"

namespace {
using namespace engine;
namespace fs = std::filesystem;

struct StoreTest : EngineTest {
  StoreTest() {
    fs::remove_all(folder);
    Device::SetDataFolder(folder);
  }
  ~StoreTest() override {
    Store::Close();
    Device::SetDataFolder("");
    fs::remove_all(folder);
  }

  // Tests also call this while the store is open. Opening it again has to save the pending values
  // and read everything back from the disk.
  void Reopen() { ASSERT_TRUE(Store::Open()); }
  /// Reads an integer from a copy of the files on disk, as if the game had been killed now. Returns
  /// -1 if it is missing.
  int OnDisk(const std::string& key) {
    fs::path copy = folder + "/copy";
    fs::create_directories(copy);
    // The second file is SQLite's write-ahead log. It can hold committed changes that the main
    // file lacks, so a copy without it could show old values.
    for (const char* file : {"store.db", "store.db-wal"})
      if (fs::exists(folder + "/" + file))
        fs::copy_file(folder + "/" + file, copy / file, fs::copy_options::overwrite_existing);
    sqlite3* db;
    sqlite3_open((copy / "store.db").c_str(), &db);
    int value = -1;
    // SQLite calls this for each row found, so a missing key leaves -1 in place. The comma
    // operator stores the number and then returns 0, which lets the query go on.
    auto take = [](void* out, int, char** column, char**) {
      return *static_cast<int*>(out) = std::atoi(*column), 0;
    };
    sqlite3_exec(db, ("SELECT value FROM entries WHERE key = '" + key + "'").c_str(), take, &value,
                 nullptr);
    sqlite3_close(db);
    fs::remove_all(copy);
    return value;
  }
  bool Logged(const std::string& text) const { return log.find(text) != log.npos; }

  // Has to be declared before `file`, which is built from it.
  std::string folder = FreshFolder();
  std::string file = folder + "/store.db";
};

TEST_F(StoreTest, ValuesKeepTheirTypeAndEveryBit) {
  // The explicit length keeps the zero byte inside the key. A key that was cut off there would be
  // found as "k" below.
  std::string bytes(3'000'000, '\0'), key("k\0\xff", 3);
  // Since 7 is odd, each run of 256 bytes contains all byte values, and i / 256 shifts every run
  // against the one before.
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * 7 + i / 256);
  const float floats[] = {0.1f, -0.f, 1e-45f, 3.4028235e38f, INFINITY, NAN};
  Reopen();
  // The smallest int. It can't be written as one literal, since 2147483648 doesn't fit into an
  // int.
  Store::Set("int", -2147483647 - 1);
  Store::Set(key, bytes);
  Store::Set("empty", "");
  for (int i = 0; i < 6; ++i) Store::Set("float" + std::to_string(i), floats[i]);
  for (bool fromDisk : {false, true}) {
    if (fromDisk) Reopen();
    EXPECT_EQ(Store::GetInt("int", 1), -2147483647 - 1);
    EXPECT_TRUE(Store::GetText(key) == bytes);
    EXPECT_EQ(Store::GetText("empty", "other"), "");
    for (int i = 0; i < 6; ++i) {
      float kept = Store::GetFloat("float" + std::to_string(i), 5);
      // Compares bits, because NAN is not equal to itself and -0 counts as equal to 0.
      EXPECT_EQ(std::memcmp(&kept, &floats[i], sizeof kept), 0) << floats[i];
    }
    EXPECT_EQ(Store::GetFloat("int", 5), 5) << "a value of another type counts as missing";
    EXPECT_EQ(Store::GetText("int", "none"), "none");
    EXPECT_EQ(Store::GetInt("float0", 7), 7);
    EXPECT_FALSE(Store::Has("k"));
  }
}

TEST_F(StoreTest, SetLaterBuildsTheTextOnlyWhenNeeded) {
  Reopen();
  int made = 0;
  auto set = [&](const std::string& text) {
    // The text is captured by value, since the function may run long after this call has returned.
    Store::SetLater("late", [&made, text] { return ++made, text; });
  };
  // Each value replaces the one before, so the flush has to build only the last of the 600 texts.
  for (int i = 1; i <= 600; ++i) set(std::to_string(i));
  EXPECT_EQ(made, 0);
  EXPECT_TRUE(Store::Flush());
  EXPECT_EQ(OnDisk("late"), 600);
  EXPECT_EQ(made, 1);

  set("601");
  EXPECT_EQ(Store::GetText("late"), "601");
  set("602");
  // A plain value has to discard the waiting function, or 602 would come back later.
  Store::Set("late", "603");
  EXPECT_EQ(Store::GetText("late"), "603") << "the last value counts";

  set("604");
  auto fail = [&] {
    set("605");
    throw std::runtime_error("rolled back");
  };
  EXPECT_THROW(Store::Transaction(fail), std::runtime_error);
  // The rollback brings back 604, which was itself still waiting to be built.
  EXPECT_EQ(Store::GetText("late"), "604");
  set("606");
  Store::Close();
  Reopen();
  EXPECT_EQ(Store::GetText("late"), "606");
}

TEST_F(StoreTest, ListsAndDeletesKeysByPrefix) {
  Reopen();
  // In byte order '0' follows directly after '/', so "w0" is the first key behind the prefix "w/".
  // It would be caught if the range ended one key too late.
  for (const char* key : {"w/b", "w/a", "w", "w0", "v/z", "w/"}) Store::Set(key, 1);
  EXPECT_EQ(Store::Keys("w/"), (std::vector<std::string>{"w/", "w/a", "w/b"}));
  // Puts the entries on the disk, so that deleting them has to work there and not just in memory.
  Store::Flush();
  Store::DeleteAll("w/");
  Store::Delete("v/z");
  Store::Delete("never there");
  Reopen();
  EXPECT_EQ(Store::Keys(""), (std::vector<std::string>{"w", "w0"}));
}

TEST_F(StoreTest, WritesToTheDiskEveryFewSeconds) {
  Reopen();
  Store::Set("a", 1);
  Frame();
  EXPECT_EQ(OnDisk("a"), -1);
  Pass(5);
  // The file is written in the background, so the test looks again every 10 milliseconds, up to
  // 500 times.
  for (int i = 0; i < 500 && OnDisk("a") != 1; ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(OnDisk("a"), 1);
}

TEST_F(StoreTest, TransactionsAreStoredCompletelyOrNotAtAll) {
  Reopen();
  Store::Set("a", 1);
  Store::Set("b", 1);
  Store::Flush();
  Store::Transaction([&] {
    Store::Set("a", 2);
    Store::Flush();
    EXPECT_EQ(OnDisk("a"), 1) << "a flush inside a transaction writes nothing yet";
    Store::Set("b", 2);
  });
  EXPECT_EQ(OnDisk("b"), 2) << "the flush happens at the end of the transaction";

  auto fails = [] {
    Store::Transaction([] {
      Store::Set("a", 3);
      // This inner transaction succeeds, but its value goes when the outer one fails.
      Store::Transaction([] { Store::Set("a", 4); });
      try {
        // If an inner transaction fails and the exception is caught, only its own changes are
        // undone: b is back at 2 and a is still 4.
        Store::Transaction([] {
          Store::Delete("b");
          throw 1;
        });
      } catch (int) {
        EXPECT_EQ(Store::GetInt("b"), 2);
      }
      Store::Set("new", 1);
      Store::Delete("b");
      throw std::runtime_error("the disk of the chunk is full");
    });
  };
  EXPECT_THROW(fails(), std::runtime_error);
  // Checks the rollback in memory first and then in the file.
  for (bool fromDisk : {false, true}) {
    if (fromDisk) Reopen();
    EXPECT_EQ(Store::GetInt("a"), 2);
    EXPECT_EQ(Store::GetInt("b"), 2);
    EXPECT_FALSE(Store::Has("new"));
  }
}

TEST_F(StoreTest, KeepsADamagedFileAndRestoresItsEntries) {
  auto fill = [] {
    for (int i = 0; i < 2000; ++i) Store::Set("key" + std::to_string(i), std::string(100, 'x'));
  };
  // An offset and a length in bytes that are overwritten. The first case destroys the start of the
  // file with its header, the second the third page of 4096 bytes. An offset of -1 means cutting
  // the file in half.
  const struct {
    const char* what;
    long from, length;
    bool isComplete;  // whether the repair can tell that it lost nothing
  } cases[] = {{"no database at all", 0, 200'000, false},
               {"one page", 8192, 4096, true},
               {"its end", -1, 0, false}};
  int damaged = 0;
  for (const auto& [what, from, length, isComplete] : cases) {
    SCOPED_TRACE(what);
    log.clear();
    Reopen();
    fill();
    Store::Close();
    if (from < 0)
      fs::resize_file(file, fs::file_size(file) / 2);
    else
      std::fstream(file).seekp(from).write(std::string(length, '~').data(), length);
    Reopen();
    EXPECT_TRUE(Logged("damaged")) << log;
    EXPECT_EQ(Store::LastRepair().complete, isComplete);
    // All entries come back in each case, even where the repair can't be certain of it.
    EXPECT_EQ(Store::Keys("").size(), 2000u);
    Store::Set("a", 1);
    Reopen();
    EXPECT_EQ(Store::GetInt("a"), 1);
    ++damaged;
    // Each round leaves one more damaged file beside three other files, so there are 4 after the
    // first round and 6 after the third.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), damaged + 3)
        << "every damaged file is kept";
    // Removes the entry "a" too, which would otherwise make 2001 keys in the next round.
    Store::DeleteAll("");
  }
}

TEST_F(StoreTest, RecoversFromDamageThatIsFoundWhileWriting) {
  Reopen();
  for (int i = 0; i < 50; ++i) Store::Set("key" + std::to_string(i), std::string(20'000, 'x'));
  Store::Close();
  Reopen();
  // Deleting 49 of the 50 large values leaves many free pages in the file.
  for (int i = 1; i < 50; ++i) Store::Delete("key" + std::to_string(i));
  Store::Close();
  // Damages a free page. SQLite reads free pages only when it needs them for new entries.
  std::fstream disk(file);
  unsigned char at[4];
  // The SQLite header stores the number of the first page in the list of free pages at byte 32,
  // highest byte first. Pages count from 1, so page 5 starts at 4 * 4096. Without free pages the
  // number is 0, and the check below fails.
  disk.seekg(32).read(reinterpret_cast<char*>(at), 4);
  long trunk = (at[0] << 24 | at[1] << 16 | at[2] << 8 | at[3]) - 1L;
  ASSERT_GT(trunk, 0);
  disk.seekp(trunk * 4096).write(std::string(4096, '~').data(), 4096);
  // The damage has to be in the file before the store opens it.
  disk.close();
  Reopen();
  ASSERT_FALSE(Logged("damaged"));
  // The value needs about 25 pages, so SQLite takes free ones and meets the damage in the middle
  // of the flush. The flush still has to succeed, after a repair.
  Store::Set("new", std::string(100'000, 'y'));
  EXPECT_TRUE(Store::Flush());
  EXPECT_TRUE(Logged("damaged"));
  Reopen();
  EXPECT_EQ(Store::GetText("key0").size(), 20'000u);
  EXPECT_EQ(Store::GetText("new").size(), 100'000u);
}

TEST_F(StoreTest, WorksFromMemoryWhileTheDiskIsFull) {
  Reopen();
  Store::Set("old", 1);
  EXPECT_TRUE(Store::Flush());
  rlimit before, small;
  getrlimit(RLIMIT_FSIZE, &before);
  // A limit on the file size takes the place of a full disk. Only the soft limit is lowered, since
  // a process without privileges couldn't raise the hard one again.
  small = {200'000, before.rlim_max};
  // Exceeding the limit sends a signal that ends the process by default. When it is ignored, the
  // write returns an error instead.
  auto handler = signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &small);
  Store::Set("big", std::string(1'000'000, 'x'));
  Store::Set("old", 2);
  int callbacks = 0;
  Store::WhenWritten([&] { ++callbacks; });
  EXPECT_FALSE(Store::Flush());
  EXPECT_FALSE(Store::Flush());
  Frame();
  EXPECT_EQ(callbacks, 0);
  setrlimit(RLIMIT_FSIZE, &before);
  signal(SIGXFSZ, handler);
  EXPECT_TRUE(Logged("can't be saved"));
  EXPECT_EQ(log.find("can't be saved"), log.rfind("can't be saved")) << "reported only once";
  // The failed flush has left the old value on the disk, while the game already sees the new one.
  EXPECT_EQ(OnDisk("old"), 1);
  EXPECT_EQ(Store::GetInt("old"), 2);
  EXPECT_TRUE(Store::Flush()) << log;
  EXPECT_EQ(callbacks, 0) << "callbacks run only between frames";
  Frame();
  // A second frame shows that the callback isn't called again.
  Frame();
  EXPECT_EQ(callbacks, 1);
  Reopen();
  EXPECT_EQ(Store::GetInt("old"), 2);
  EXPECT_EQ(Store::GetText("big").size(), 1'000'000u);
}

TEST_F(StoreTest, SavesAsSoonAsItsFolderCanBeCreated) {
  // A plain file with this name prevents the folder from being created. Opening still succeeds,
  // and the store works from memory.
  std::ofstream(folder) << "a file where the folder should be";
  Reopen();
  EXPECT_TRUE(Logged("can't be saved"));
  Store::Set("a", 1);
  EXPECT_FALSE(Store::Flush());
  fs::remove(folder);
  EXPECT_TRUE(Store::Flush());
  EXPECT_EQ(OnDisk("a"), 1);
}

TEST_F(StoreTest, NeverOverwritesASavedGameThatItCouldNotRead) {
  Reopen();
  Store::Set("a", 1);
  Store::Close();
  // Hides the saved game, so the store opens without having seen it. When the folder is back, the
  // flush has to refuse, because it would replace entries that were never read.
  fs::rename(folder, folder + "-away");
  std::ofstream(folder) << "the disk is not there yet";
  Reopen();
  Store::Set("a", 2);
  fs::remove(folder);
  fs::rename(folder + "-away", folder);
  EXPECT_FALSE(Store::Flush());
  Store::Close();
  Reopen();
  EXPECT_EQ(Store::GetInt("a"), 1);
}

TEST_F(StoreTest, OnlyOneRunningGameCanOpenTheStore) {
  Reopen();
  Store::Set("a", 1);
  Store::Close();
  sqlite3* other;
  sqlite3_open(file.c_str(), &other);
  // This second connection locks the file as another running game would, until it is closed.
  sqlite3_exec(other, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE", nullptr, nullptr,
               nullptr);
  EXPECT_FALSE(Store::Open());
  EXPECT_TRUE(Logged("Another running game"));
  sqlite3_close(other);
  Reopen();
  EXPECT_EQ(Store::GetInt("a"), 1);
}

TEST_F(StoreTest, TheDeviceIdStaysTheSame) {
  Reopen();
  auto id = Device::UniqueId();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(id.find_first_not_of("0123456789abcdef"), id.npos);
  Reopen();
  EXPECT_EQ(Device::UniqueId(), id);
  EXPECT_GT(Device::MemoryMegabytes(), 0);
  EXPECT_FALSE(Device::SystemName().empty());
}

// ---- Damaged files ------------------------------------------------------------------------------

using Texts = std::map<std::string, std::string>;

/// The contents of a typical saved game: a list of worlds, large texts with their terrain, and many
/// small settings.
Texts SmallGame() {
  // The fixed seed makes the same game each time, so a failure can be repeated.
  std::mt19937 random(7);
  auto text = [&](int length) {
    std::string made(length, ' ');
    for (char& c : made) c = static_cast<char>('A' + random() % 26);
    return made;
  };
  Texts game{{"worlds.data", text(900)}};
  // The texts have 500, 1000, 2000, 4000 or 8000 letters, so some fit into a page of 4096 bytes
  // and others need several.
  for (int world = 0; world < 4; ++world)
    for (int region = 0; region < 4; ++region)
      game["/player/Worlds/w" + std::to_string(world) + "/" + std::to_string(region)] =
          text(500 << random() % 5);
  for (int i = 0; i < 200; ++i) game["setting" + std::to_string(i)] = text(10 + random() % 80);
  return game;
}

/// Overwrites a random page of the file, or 16 bytes of it, with noise or zeros.
void Damage(const std::string& file, std::mt19937& random) {
  // Picks a page number and turns it into an offset: 10 in a file of 4 pages gives page 2, at byte
  // 8192.
  const long page = random() % (fs::file_size(file) / 4096) * 4096;
  // The short damage starts below 4080, so its 16 bytes stay within the page.
  const int length = random() % 2 ? 4096 : 16, start = length == 16 ? random() % 4080 : 0;
  std::string noise(length, '\0');
  // Noise in three of four cases. Otherwise the zeros stay.
  if (random() % 4)
    for (char& c : noise) c = static_cast<char>(random());
  std::fstream(file).seekp(page + start).write(noise.data(), length);
}

struct DamagedStore : StoreTest {
  DamagedStore() {
    Reopen();
    for (const auto& [key, text] : game) Store::Set(key, text);
    Store::Close();
    // Closing has left the store and its backup in the folder. They are kept under another name,
    // because LostWith empties the folder each time.
    fs::rename(folder, good);
  }
  ~DamagedStore() override { fs::remove_all(good); }

  /// Opens the store with these files, and returns the keys that have lost their values.
  std::set<std::string> LostWith(const std::string& store, const std::string& copy = {}) {
    // Starts with an empty folder, so that no file from an earlier call can help with the repair.
    fs::remove_all(folder);
    fs::create_directory(folder);
    fs::copy(store, file);
    if (!copy.empty()) fs::copy(copy, file + "-copy");
    Reopen();
    std::set<std::string> lost;
    for (const auto& [key, text] : game)
      if (Store::GetText(key) != text) lost.insert(key);
    // A repair may lose entries, but then it must not claim to be complete.
    EXPECT_TRUE(lost.empty() || !Store::LastRepair().complete);
    Store::Close();
    return lost;
  }

  const Texts game = SmallGame();
  const std::string good = folder + "-good", goodFile = good + "/store.db";
};

TEST_F(DamagedStore, IsFullyRestoredFromItsBackup) {
  // Lies beside the good files, since LostWith deletes the other folder before it copies this
  // file.
  const std::string damaged = good + "/damaged";
  for (int seed = 0; seed < 64; ++seed) {
    std::mt19937 random(seed);
    fs::copy(goodFile, damaged, fs::copy_options::overwrite_existing);
    Damage(damaged, random);
    EXPECT_TRUE(LostWith(damaged, goodFile + "-copy").empty()) << seed;
  }
}

TEST_F(DamagedStore, LosesOnlyEntriesThatAreDamagedInTheBackupToo) {
  const std::string damaged[] = {good + "/a", good + "/b"};
  std::size_t lostAlone = 0;
  for (int seed = 0; seed < 16; ++seed) {
    // The generator continues from the first file to the second, so the two are damaged
    // differently.
    std::mt19937 random(seed);
    std::set<std::string> lost[2], lostInBoth;
    for (int i = 0; i < 2; ++i) {
      fs::copy(goodFile, damaged[i], fs::copy_options::overwrite_existing);
      Damage(damaged[i], random);
      lost[i] = LostWith(damaged[i]);
      lostAlone += lost[i].size();
    }
    std::ranges::set_intersection(lost[0], lost[1], std::inserter(lostInBoth, lostInBoth.end()));
    // With two damaged files, each entry has to come from the one in which it survived.
    EXPECT_EQ(LostWith(damaged[0], damaged[1]), lostInBoth) << seed;
  }
  // The limit is a fifth of the entries on average over the 32 files that were opened alone.
  EXPECT_LT(lostAlone, 32 * game.size() / 5) << "a damaged page loses only the entries near it";
}

// ---- A killed game ------------------------------------------------------------------------------

constexpr int Entries = 100;
/// The text of an entry in a batch. Its length and letter depend on both numbers.
std::string TextOf(int batch, int entry) {
  // Entry 2 of batch 3 has 3 * 37 + 2 * 101 = 313 letters d. Two batches in a row differ in the
  // letter, so mixed batches are noticed.
  return std::string((batch * 37 + entry * 101) % 20'000, static_cast<char>('a' + batch % 26));
}

/// The process that the next test kills. It writes batch after batch, and reports each flushed
/// batch to the pipe.
TEST(StoreVictim, DISABLED_WritesUntilKilled) {
  Device::SetDataFolder(std::getenv("STORE_FOLDER"));
  ASSERT_TRUE(Store::Open());
  // A thread that keeps the processor busy. The volatile counter prevents the compiler from
  // removing the loop.
  std::thread noise([] {
    for (volatile unsigned i = 0;;) i = i + 1;
  });
  // Goes on from the last stored batch, so the numbers rise over all the kills.
  for (int batch = Store::GetInt("batch") + 1;; ++batch) {
    Store::Set("batch", batch);
    for (int i = 0; i < Entries; ++i) Store::Set("entry" + std::to_string(i), TextOf(batch, i));
    // The entry exists only after batches that are divisible by 3, so deletions are checked as
    // well as new values.
    if (batch % 3)
      Store::Delete("third");
    else
      Store::Set("third", batch);
    // The number is sent through descriptor 3 only after the flush, so the reader never hears of a
    // batch that isn't stored yet.
    if (!Store::Flush() || write(3, &batch, sizeof batch) != sizeof batch) std::abort();
  }
}

TEST_F(StoreTest, KilledAtAnyMomentItKeepsTheLastFlush) {
  setenv("STORE_FOLDER", folder.c_str(), 1);
  std::mt19937 random(NextSeed());
  int reached = 0;
  for (int kill = 0; kill < 40; ++kill) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = StartVictim("StoreVictim.*", pipes[1]);
    // The pipe ends only when its last writer is gone. If this process kept its copy open, the
    // reading loop below would wait forever.
    close(pipes[1]);
    int flushed = 0;
    // Waits for the first flushed batch, so the victim has the store open from here on.
    ASSERT_EQ(read(pipes[0], &flushed, sizeof flushed), long(sizeof flushed))
        << "the victim didn't start";
    // Only the first round tries to open the store here, and it has to fail while the victim runs.
    EXPECT_TRUE(kill > 0 || !Store::Open()) << "two games at once";
    usleep(random() % 60'000);
    ::kill(child, SIGKILL);
    // Waits until the process has really ended, so that it no longer holds the store when it is
    // opened below.
    waitpid(child, nullptr, 0);
    // Reads the remaining reports. Afterwards `flushed` holds the last batch that was reported.
    while (read(pipes[0], &flushed, sizeof flushed) == long(sizeof flushed)) {
    }
    close(pipes[0]);

    Reopen();
    int batch = Store::GetInt("batch");
    EXPECT_GE(batch, flushed);
    // One batch more is possible if the kill came between the flush and its report.
    EXPECT_LE(batch, flushed + 1);
    // All entries have to belong to the stored batch, since a flush is kept completely or not at
    // all.
    for (int i = 0; i < Entries; ++i)
      ASSERT_TRUE(Store::GetText("entry" + std::to_string(i)) == TextOf(batch, i))
          << "entry " << i << " of batch " << batch;
    EXPECT_EQ(Store::GetInt("third", -1), batch % 3 ? -1 : batch);
    // Each victim reported at least one new batch before it was killed, so the number has to grow.
    EXPECT_GT(batch, reached);
    reached = batch;
    Store::Close();
  }
  // A kill may interrupt a write, but it must not leave a file that needs repair.
  EXPECT_FALSE(Logged("damaged"));
  std::printf("%d batches in 40 runs\n", reached);
}

}  // namespace
