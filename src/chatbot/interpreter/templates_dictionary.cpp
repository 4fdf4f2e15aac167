/*
 * Loads the rules and finds the one that fits a path. The whole text stays in one buffer, and the
 * map's keys and templates are views into it, so a lookup copies nothing. A search grows a key
 * word by word and looks up each prefix, which is why the text must hold a record for every prefix
 * of a pattern. Where a branch fails, it cuts the key back and tries the next choice.
 */
#include "chatbot/interpreter/templates_dictionary.h"

#include <algorithm>
#include <stdexcept>

#include "chatbot/interpreter/normalize.h"
#include "engine/core/utf.h"

namespace Verbolt {

void TemplatesDictionary::LoadFromStream(std::istream& lines) {
  constexpr std::size_t AverageRecordSize = 100;  // an estimate in letters, only to reserve memory
  // The old keys point into the old text, so they go before it is replaced.
  dict_.clear();
  text_.assign(std::istreambuf_iterator<char>(lines), {});
  dict_.reserve(text_.size() / AverageRecordSize);
  std::string_view rest(text_.data(), text_.size());
  auto next = [&] {
    const std::size_t end = std::min(rest.find('\n'), rest.size());
    const std::string_view line = rest.substr(0, end);
    // Without a final line break, `end` is already the size of the rest, and `end + 1` would lie
    // beyond it.
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return line;
  };
  while (!rest.empty()) {
    const std::string_view key = next(), answer = next(), flag = next();
    if (!dict_.try_emplace(key, HasChildrenToTemplate{!flag.empty(), answer}).second)
      throw std::runtime_error("Two rules for \"" + std::string(key) + "\"");
  }
}

std::size_t TemplatesDictionary::CountTemplates() const {
  return std::size_t(
      std::ranges::count_if(dict_, [](const auto& rule) { return !rule.second.Template.empty(); }));
}

// The state of one search. `words` and `keys` share their indices: keys are compared, while stars
// are taken from `words` and so keep the query's spelling.
struct TemplatesDictionary::Search {
  using Found = std::string_view;  // the template of the matching rule; empty if none matches

  const TemplatesDictionary& rules;
  SubQuery& query;
  Request& request;
  std::vector<std::string_view> words;
  std::vector<std::string> keys;  // the words in upper case
  std::string key{};              // the part of a rule's pattern that has matched so far

  bool IsMarker(std::size_t at) const { return keys[at] == ThatMarker || keys[at] == TopicMarker; }

  /// Finds a rule whose pattern begins with `key` and then matches the words from index `at` on.
  Found MatchRest(std::size_t at, std::vector<std::string>& stars) {
    const auto entry = rules.dict_.find(key);
    if (entry == rules.dict_.end()) return {};
    const std::string_view answer = entry->second.Template;
    // A rule that the request refuses counts as no match, so the search goes on to other patterns.
    if (at == words.size()) return request.MayAsk(answer, query.Words()) ? answer : Found();
    if (!entry->second.hasChildren || request.IsOver()) return {};
    // A marker matches only itself, never a wildcard, and the stars behind it go to a list of
    // their own.
    if (IsMarker(at))
      return MatchChild(keys[at], [&] {
        return MatchRest(at + 1, keys[at] == ThatMarker ? query.ThatStar : query.TopicStar);
      });
    if (Found found = MatchChild("_", [&] { return MatchWildcard(at, stars); }); !found.empty())
      return found;
    if (Found found = MatchChild(keys[at], [&] { return MatchRest(at + 1, stars); });
        !found.empty())
      return found;
    return MatchChild("*", [&] { return MatchWildcard(at, stars); });
  }

  // Adds `word` to the key, runs `step` if such a prefix exists, and restores the key for the
  // caller's next try: "HELLO" becomes "HELLO *" and is cut back to 5 letters.
  template <class Step>
  Found MatchChild(std::string_view word, Step step) {
    const std::size_t length = key.size();
    if (!key.empty()) key += ' ';
    key += word;
    const Found found = rules.dict_.contains(key) ? step() : Found();
    key.resize(length);
    return found;
  }

  /// Lets a wildcard take one word, and then more until the rest matches.
  Found MatchWildcard(std::size_t first, std::vector<std::string>& stars) {
    std::size_t end = first;
    do {
      // The shortest choice comes first. The star is stored after the rest has matched, so the
      // last one leads: "* NAME *" on "MY NAME IS TOM" gives "IS TOM", then "MY".
      if (const Found found = MatchRest(++end, stars); !found.empty()) {
        std::string taken;
        for (std::size_t i = first; i < end; ++i)
          taken.append(taken.empty() ? "" : " ").append(words[i]);
        stars.push_back(std::move(taken));
        return found;
      }
    } while (end < words.size() && !IsMarker(end) && !request.IsOver());
    return {};
  }
};

void TemplatesDictionary::evaluate(SubQuery& query, Request& request) const {
  Search search{*this, query, request, WordsOf(query.FullPath), {}};
  for (std::string_view word : search.words) search.keys.push_back(engine::Utf::ToUpper(word));
  // The key is still empty here, so nothing can match unless the text has a record for the empty
  // prefix.
  query.Template = search.MatchRest(0, query.InputStar);
}

}  // namespace Verbolt
