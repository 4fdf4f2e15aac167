/*
 * Checks a file system that is kept as texts in the key-value store: one entry holds the tree of
 * folder and file names, and contents have entries of their own. The static calls for files and
 * folders, the info objects and the streams all work on that same tree, so the tests write through
 * one and often read through another. Restart() shows what is really stored and not merely
 * remembered. Written bytes reach the store only when their stream is closed.
 */
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "tests/engine/fixture.h"
#include "worlds/vfs/info_webgl.h"

namespace {
using namespace Harrowfs;
namespace Store = engine::Store;
using Paths = std::vector<std::string>;

struct VirtualFiles : EngineTest {
  /// Clears everything in memory except the store, as when the game is started again.
  void Restart() {
    // The entries are copied out before the reset and written back after it. A file that is found
    // afterwards must therefore have been read from the store again.
    std::map<std::string, std::string> kept;
    for (const auto& key : Store::Keys("")) kept[key] = Store::GetText(key);
    engine::Loop::Reset();
    for (const auto& [key, text] : kept) Store::Set(key, text);
  }
};

TEST_F(VirtualFiles, AreFoundByPathsWithSlashesOrBackslashes) {
  // The length is given because a plain C string would end at the leading zero byte. The byte 0xff
  // is never valid in UTF-8, so contents must not be treated as readable text.
  const std::string bytes("\0\xff\n", 3);
  FileWebGL::WriteAllBytes("/player/worlds/My_world/a.png", bytes);
  FileWebGL::WriteAllText("/player/worlds/empty", "");
  Restart();
  EXPECT_EQ(FileWebGL::ReadAllBytes("/player/worlds/My_world/a.png"), bytes);
  EXPECT_EQ(FileWebGL::ReadAllBytes("player\\worlds//My_world/a.png"), bytes);
  EXPECT_EQ(FileWebGL::ReadAllText("/player/worlds/empty"), "");
  // Upper and lower case differ, a folder doesn't count as a file, and a name without its folder
  // finds nothing.
  for (const char* path : {"/player/worlds/my_world/a.png", "/player/worlds", "a.png", "/"})
    EXPECT_FALSE(FileWebGL::Exists(path)) << path;
  EXPECT_THROW(FileWebGL::ReadAllBytes("/player/none"), FileError);
  EXPECT_THROW(FileWebGL::WriteAllText("/elsewhere/a", ""), FileError);
  EXPECT_THROW(FileWebGL::Exists(""), std::invalid_argument);
}

TEST_F(VirtualFiles, CanBeUsedThroughFileInfoAndDirectoryInfo) {
  const FileInfoWebGL file("/player/notes/a.txt");
  // The stream is a temporary that closes at the end of this statement, which stores the bytes, so
  // Length() already sees all five.
  file.OpenWrite()->Write("hello");
  EXPECT_EQ(file.Length(), 5u);
  const FileInfoWebGL copy = file.CopyTo("/player/notes/old/b.txt");
  EXPECT_THROW(file.CopyTo(copy.FullPath), FileError);
  file.MoveTo("/player/notes/c.txt");
  EXPECT_FALSE(file.Exists()) << "it keeps its old path";
  const DirectoryInfoWebGL notes = copy.Directory().Parent();
  EXPECT_EQ(notes.GetDirectories("*").at(0).Name(), "old");
  // Only c.txt is counted: a.txt was renamed to it, and b.txt lies one folder deeper.
  ASSERT_EQ(notes.GetFiles().size(), 1u);
  EXPECT_EQ(notes.GetFiles()[0].OpenRead()->Read(), "hello");
  EXPECT_THROW(notes.Delete(), FileError);
  notes.Delete(true);
  EXPECT_FALSE(copy.Exists());
}

TEST_F(VirtualFiles, TheFileTreeKeepsItsStoredFormat) {
  EXPECT_EQ(InnerCore::ReformatKey("abc"), "00000003006f0205418632aa00b69814");
  // The braces hold the name, the subfolders and the files, so this is a folder without subfolders
  // and with one file.
  InnerCore::Computer().dirs = {{"Worlds", {}, {{"terrain"}}}};
  InnerCore::SaveComputer();
  EXPECT_EQ(
      Store::GetText("files.tree"),
      R"({"dirs":[{"name":"Worlds","dirs":[],"files":[{"name":"terrain"}],"IsEmpty":false}]})");
  EXPECT_EQ(engine::RunCommand("files"), "files.tree:\n\tWorlds\n\t\tf: terrain\n");
}

TEST_F(VirtualFiles, ADamagedFileTreeIsBackedUp) {
  // This is valid JSON, but "dirs" is a number instead of a list, so no tree can be made of it.
  // Files then count as missing, writing still works, and the unusable text is kept under a second
  // key.
  Store::Set("files.tree", "{\"dirs\":7}");
  EXPECT_FALSE(FileWebGL::Exists("/player/a"));
  FileWebGL::WriteAllText("/player/a", "new");
  EXPECT_EQ(Store::GetText("files.tree.damaged"), "{\"dirs\":7}");
}

TEST_F(VirtualFiles, CanBeCopiedMovedAndReplaced) {
  FileWebGL::WriteAllText("/player/a", "A");
  FileWebGL::WriteAllText("/player/b", "B");
  EXPECT_THROW(FileWebGL::Copy("/player/a", "/player/b"), FileError);
  FileWebGL::Copy("/player/a", "/player/new/c");
  // Both spellings name the same file. A move that cleared the target first would lose the
  // contents here.
  FileWebGL::Move("/player/a", "player/a");
  EXPECT_EQ(FileWebGL::ReadAllText("/player/a"), "A") << "onto itself";
  // The text of the first file goes into the second, and the second's former text into the third:
  // b becomes "A" and old becomes "B".
  FileWebGL::Replace("/player/a", "/player/b", "/player/old");
  EXPECT_EQ(FileWebGL::ReadAllText("/player/old"), "B");
  // The target exists since the copy above. Unlike Copy, Move accepts that.
  FileWebGL::Move("/player/a", "/player/new/c");
  EXPECT_FALSE(FileWebGL::Exists("/player/a"));
  EXPECT_EQ(FileWebGL::ReadAllText("/player/new/c") + FileWebGL::ReadAllText("/player/b"), "AA");
}

TEST_F(VirtualFiles, AreMovedAndDeletedWithTheirFolder) {
  FileWebGL::WriteAllText("/player/w/a.txt", "a");
  FileWebGL::WriteAllText("/player/w/deep/b.txt", "b");
  FileWebGL::WriteAllText("/player/other/deep/b.txt", "old");
  FileWebGL::WriteAllText("/player/other/c.txt", "c");
  // Moving onto an existing folder merges the two: deep/b.txt is in both and the moved one wins,
  // while c.txt stays.
  DirectoryWebGL::Move("/player/w", "/player/other");
  EXPECT_FALSE(DirectoryWebGL::Exists("/player/w"));
  EXPECT_EQ(FileWebGL::ReadAllText("/player/other/deep/b.txt"), "b");
  EXPECT_EQ(FileWebGL::ReadAllText("/player/other/c.txt"), "c");

  EXPECT_THROW(DirectoryWebGL::Delete("/player/other"), FileError) << "it isn't empty";
  EXPECT_THROW(DirectoryWebGL::Delete("/player", true), FileError);
  DirectoryWebGL::Delete("/player/other", true);
  EXPECT_THROW(DirectoryWebGL::Delete("/player/other"), FileError);
  // The one remaining entry is the tree itself. A content entry that outlived its file would make
  // the count larger.
  EXPECT_EQ(Store::Keys("").size(), 1u) << "contents are left";
  DirectoryWebGL::CreateDirectory("/player/other/deep");
  EXPECT_FALSE(FileWebGL::Exists("/player/other/deep/b.txt"));
}

TEST_F(VirtualFiles, AreListedByPattern) {
  for (const char* name : {"z.txt", "plain", "in/b.txt", "in/deeper.d/c.txt"})
    FileWebGL::WriteAllText(std::string("/player/w/") + name, "");
  using DirectoryWebGL::GetDirectories, DirectoryWebGL::GetFiles;
  // Without a pattern, "plain" is left out because it has no dot, whereas "*" below includes it.
  // Files come in the order in which they were written, not by the alphabet.
  EXPECT_EQ(GetFiles("/player/w"), Paths{"player/w/z.txt"});
  EXPECT_EQ(GetFiles("/player/w", "*", SearchOption::AllDirectories),
            (Paths{"player/w/z.txt", "player/w/plain", "player/w/in/b.txt",
                   "player/w/in/deeper.d/c.txt"}));
  EXPECT_EQ(GetDirectories("/player/w", "*", SearchOption::AllDirectories),
            (Paths{"player/w/in", "player/w/in/deeper.d"}));
  EXPECT_EQ(GetDirectories("/player/w/in"), Paths{"player/w/in/deeper.d"});
  EXPECT_TRUE(GetFiles("/player/none").empty());
  // Listed paths have no leading slash but can be passed straight back to the other calls.
  EXPECT_TRUE(FileWebGL::Exists(GetFiles("/player/w")[0]));

  // A "?" stands for exactly one character, not one byte: each of the two in "世界" takes three
  // bytes. For "abcabd" and "*ab?", stopping at the first "ab" leaves "abd" over, so the star has
  // to grow to "abc" before "ab" and "d" fit.
  const struct {
    const char *name, *pattern;
    bool matches;
  } cases[] = {{"seed.txt", "*.*", true},  {"abc", "*.*", false},
               {"abc", "a?c", true},       {"", "*", true},
               {"", "?", false},           {"abcabd", "*ab?", true},
               {"世界.png", "??.*", true}, {"abc", "ab", false},
               {"Abc", "a*", false}};
  for (const auto& [name, pattern, matches] : cases)
    EXPECT_EQ(InnerCore::IsMatch(name, pattern), matches) << name << " " << pattern;
}

TEST_F(VirtualFiles, StreamsStoreTheirBytesWhenClosed) {
  {
    auto file = FileWebGL::OpenWrite("/player/s");
    file->Write("hello");
    EXPECT_FALSE(FileWebGL::Exists("/player/s"));
    EXPECT_THROW(file->Read(), FileError);
  }
  // Opening for writing keeps the old contents and starts at byte 0, so "hello" becomes "HEllo".
  FileWebGL::OpenWrite("/player/s")->Write("HE");
  // Appending starts at byte 5, so "!" makes six bytes. Seeking to 7 skips byte 6, which is filled
  // with zero, and "?" makes eight bytes in all.
  auto file = FileWebGL::Open("/player/s", FileMode::Append);
  file->Write("!");
  file->Seek(7);
  file->Write("?");
  file->Seek(1);
  EXPECT_EQ(file->Read(4), "Ello");
  // This closes the stream although `file` still holds it: its bytes are stored now, and using it
  // later throws.
  InnerStream::ReleaseAllStream();
  EXPECT_EQ(FileWebGL::ReadAllText("/player/s"), std::string("HEllo!\0?", 8));
  EXPECT_THROW(file->Seek(0), FileError) << "closed";

  // The stream is dropped at once with nothing written, which leaves an empty file.
  FileWebGL::Open("/player/s", FileMode::Truncate);
  EXPECT_EQ(FileWebGL::ReadAllText("/player/s"), "");
  EXPECT_THROW(FileWebGL::Open("/player/s", FileMode::CreateNew), FileError);
  EXPECT_THROW(FileWebGL::OpenRead("/player/none"), FileError);
}

}  // namespace
