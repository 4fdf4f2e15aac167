// The words that villagers know, in named lists (content/AIMLConfig/Words.xml):
//
//   <words>
//     <list name="food">apple ice_cream</list>
//     <list name="thing">@food ladder</list>
//   </words>
//
// An entry stands for its regular forms, too ("apples", "jumped"). Words joined by "_" are one
// entry: both words of "water gun" are in its list, and in their own. "@food" takes over all
// entries of an earlier list.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Vocabulary {
 public:
  /// The tag of a word that is in no list, and is no misspelling of an entry either.
  static constexpr const char* Unknown = "@unknown";
  /// The tag of a word that is made of digits.
  static constexpr const char* Number = "#";

  /// One word of a typed line.
  struct Word {
    std::string text;  // the typed word in lower case
    /// What the word can match: its own text, the vocabulary entries that it may stand for, and the
    /// names of those entries' lists, such as "@food".
    std::set<std::string, std::less<>> tags;
    /// True if the word is a number or a correctly spelt vocabulary entry.
    bool isKnown = false;

    bool Is(std::string_view tag) const { return tags.contains(tag); }
  };
  struct Line {
    std::vector<Word> words{};
    /// What is true of the whole line, such as SafetyCheck::ContactData.
    std::set<std::string, std::less<>> tags{};
  };

  /// Reads the word lists from the text of Words.xml. Throws std::runtime_error if it is no XML or
  /// refers to a list that isn't defined earlier.
  explicit Vocabulary(const std::string& xml);

  Line Read(std::string_view text) const;
  /// Reads a single word in lower case.
  Word ReadWord(const std::string& text) const;
  /// True if there is a list with this name, which includes the "@", as in "@food".
  bool HasList(std::string_view name) const { return lists_.contains(name); }

 private:
  using Names = std::set<std::string, std::less<>>;

  const std::string* FindEntry(const std::string& text) const;
  std::vector<const std::string*> MostAlike(const std::string& text) const;
  std::vector<std::string> Split(const std::string& text, int most) const;
  void AddEntry(Word& word, const std::string& entry) const;
  void ReadLongEntries(std::vector<Word>& words) const;

  std::map<std::string, Names, std::less<>> lists_;    // each word list's entries, by list name
  std::map<std::string, Names, std::less<>> entries_;  // for each entry, the lists that hold it
  /// The vocabulary entries that consist of several words, such as "ice_cream"; the longest first.
  std::vector<std::pair<std::string, std::vector<std::string>>> longEntries_;
  /// The entries of one word, each with a rough spelling of its sound.
  std::vector<std::pair<std::string, std::string>> sounds_;
};
