/*
 * Keeps the folder tree of the virtual files as one stored record and finds folders in it by name.
 * SplitPath turns a path into names, which LocateDir follows and Mkdir completes. Changes are made
 * directly in the record that Computer returns, and reach the store when SaveComputer is called.
 * File contents aren't in the tree: ContentKey gives the key for them.
 */
#include "worlds/vfs/inner_core.h"

#include <algorithm>
#include <cstdio>

#include "common/core/conversions.h"
#include "common/core/stored_record.h"
#include "engine/core/utf.h"
#include "engine/walkthrough/command.h"

namespace Harrowfs {

namespace {
Common::Utils::StoredRecord<ComputerSave> computer(InnerCore::Key,
                                                   Common::Utils::RecordForm::OneLine);

const engine::Command files("files", "the tree of all files in the virtual file system",
                            [](const engine::Words&) { return InnerCore::Computer().ToString(); });

void Print(const DirSave& dir, const std::string& indent, std::string& text) {
  text += indent + dir.name + "\n";
  for (const auto& inner : dir.dirs) Print(inner, indent + "\t", text);
  for (const auto& file : dir.files) text += indent + "\tf: " + file.name + "\n";
}

template <class Entry>
Entry* Find(std::vector<Entry>& entries, const std::string& name) {
  // Names must match exactly, including case. The pointer holds until the vector grows or shrinks.
  auto found = std::ranges::find(entries, name, &Entry::name);
  return found == entries.end() ? nullptr : &*found;
}
}  // namespace

std::string ComputerSave::ToString() const {
  std::string text = std::string(InnerCore::Key) + ":\n";
  for (const auto& dir : dirs) Print(dir, "\t", text);
  return text;
}

ComputerSave& InnerCore::Computer() {
  // An empty tree gets its two roots, without their slash, because SplitPath gives names without
  // separators: "/player" becomes "player".
  if (computer->dirs.empty()) {
    for (const auto& path : {PersistentDataPath, DataPath})
      computer->dirs.emplace_back().name = path.substr(1);
    computer.Save();
  }
  return *computer;
}

void InnerCore::SaveComputer() { computer.Save(); }

std::vector<std::string> InnerCore::SplitPath(std::string_view path) {
  std::vector<std::string> names;
  while (!path.empty()) {
    auto end = std::min(path.find_first_of("/\\"), path.size());
    if (end > 0) names.emplace_back(path.substr(0, end));
    // Steps over the separator too, but not past the end of the last name, where there is none.
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return names;
}

// A null `dir` stands for the top level while the loop starts, so an empty list of names also
// gives null.
DirSave* InnerCore::LocateDir(std::span<const std::string> names) {
  DirSave* dir = nullptr;
  for (const auto& name : names) {
    dir = Find(dir ? dir->dirs : Computer().dirs, name);
    if (!dir) return nullptr;
  }
  return dir;
}

// Changes the tree in memory without saving it, so the caller must call SaveComputer. A name
// missing at the top level would become a new root.
bool InnerCore::Mkdir(std::span<const std::string> names) {
  bool created = false;
  std::vector<DirSave>* level = &Computer().dirs;
  for (const auto& name : names) {
    DirSave* dir = Find(*level, name);
    if (!dir) {
      dir = &level->emplace_back();
      dir->name = name;
      created = true;
    }
    level = &dir->dirs;
  }
  return created;
}

std::string InnerCore::ContentKey(std::string_view path) {
  std::string normalised;
  // "player\a" and "/player//a" both become "/player/a" and so share one key.
  for (const auto& name : SplitPath(path)) normalised += "/" + name;
  return ReformatKey(normalised);
}

std::string InnerCore::ReformatKey(std::string_view path) {
  const auto length = static_cast<unsigned>(engine::Utf::Length16(path));
  const auto hash = static_cast<unsigned>(StableHash(path));
  const unsigned d = hash >> 24, e = hash >> 16 & 255, f = hash >> 8 & 255, g = hash & 255;
  char key[33];
  // Writes 32 hex digits, and the 33rd char is the closing zero. For "/player/a", of length 9, the
  // key starts with 00000009, 0069 (114 - 9) and 020b (9 + 514). The masks keep each field at its
  // width, also when 114 - length wraps below zero. A changed formula would no longer find files
  // stored under the old keys.
  std::snprintf(key, sizeof key, "%08x%04x%04x%08x%02x%02x%02x%02x", length,
                (114 - length) & 0xFFFF, (length + 514) & 0xFFFF, hash, d & e, e | f, f ^ g,
                ~(d ^ g) & 255);
  return key;
}

bool InnerCore::IsMatch(std::string_view name8, std::string_view pattern8) {
  // Compares UTF-16 units, so an emoji outside the basic plane needs two question marks.
  const auto name = engine::Utf::To16(name8), pattern = engine::Utf::To16(pattern8);
  // matches[i]: the first i characters of the name match the pattern read so far.
  std::vector<bool> matches(name.size() + 1);
  matches[0] = true;
  for (char16_t c : pattern) {
    if (c == u'*') {
      // A star lets a match go on for any length: for "a*" and "abc", "a" sets matches[1] and the
      // star then sets 1 to 3. If nothing matched so far, nothing is filled.
      std::fill(std::ranges::find(matches, true), matches.end(), true);
      continue;
    }
    // Goes downwards, so that matches[i - 1] still holds the result from before this character.
    for (std::size_t i = name.size(); i > 0; --i)
      matches[i] = matches[i - 1] && (c == u'?' || c == name[i - 1]);
    // The empty start of the name matches only as long as the pattern has had nothing but stars.
    matches[0] = false;
  }
  return matches.back();
}

}  // namespace Harrowfs
