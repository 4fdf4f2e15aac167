#include "chatbot/interpreter/templates_dictionary.h"

#include <algorithm>
#include <stdexcept>

#include "chatbot/interpreter/normalize.h"
#include "engine/core/utf.h"

namespace Verbolt {

void TemplatesDictionary::LoadFromStream(std::istream& lines) {
  std::string key, answer, flag;
  while (std::getline(lines, key)) {
    std::getline(lines, answer);
    std::getline(lines, flag);
    key = engine::Utf::ToUpper(Trimmed(key));
    if (!dict_.try_emplace(key, HasChildrenToTemplate{!Trimmed(flag).empty(), answer}).second)
      throw std::runtime_error("Two rules for \"" + key + "\"");
  }
}

std::size_t TemplatesDictionary::CountTemplates() const {
  return std::size_t(
      std::ranges::count_if(dict_, [](const auto& one) { return !one.second.Template.empty(); }));
}

struct TemplatesDictionary::Search {
  using Found = const std::string*;

  const TemplatesDictionary& rules;
  SubQuery& query;
  Request& request;
  std::vector<std::string_view> words;
  std::vector<std::string> keys;  // the same in upper case
  std::string key{};              // up to where the search is

  bool IsMarker(std::size_t at) const { return keys[at] == ThatMarker || keys[at] == TopicMarker; }

  /// What follows the key fits to the words from `at` on.
  Found Rest(std::size_t at, std::vector<std::string>& stars) {
    const auto entry = rules.dict_.find(key);
    if (entry == rules.dict_.end()) return nullptr;
    const std::string& answer = entry->second.Template;
    if (at == words.size())
      return answer.empty() || !request.MayAsk(answer, query.Words()) ? nullptr : &answer;
    if (!entry->second.hasChildren || request.IsOver()) return nullptr;
    if (IsMarker(at))
      return Child(keys[at], [&] {
        return Rest(at + 1, keys[at] == ThatMarker ? query.ThatStar : query.TopicStar);
      });
    if (Found found = Child("_", [&] { return Wildcard(at, stars); })) return found;
    if (Found found = Child(keys[at], [&] { return Rest(at + 1, stars); })) return found;
    return Child("*", [&] { return Wildcard(at, stars); });
  }

  template <class Step>
  Found Child(std::string_view word, Step step) {
    const std::size_t length = key.size();
    if (!key.empty()) key += ' ';
    key += word;
    const Found found = rules.dict_.contains(key) ? step() : nullptr;
    key.resize(length);
    return found;
  }

  /// It takes one word, and more until the rest fits.
  Found Wildcard(std::size_t first, std::vector<std::string>& stars) {
    std::size_t end = first;
    do {
      if (const Found found = Rest(++end, stars)) {
        std::string taken;
        for (std::size_t i = first; i < end; ++i)
          taken.append(taken.empty() ? "" : " ").append(words[i]);
        stars.push_back(std::move(taken));
        return found;
      }
    } while (end < words.size() && !IsMarker(end) && !request.IsOver());
    return nullptr;
  }
};

void TemplatesDictionary::evaluate(SubQuery& query, Request& request) const {
  Search search{*this, query, request, WordsOf(query.FullPath), {}};
  for (std::string_view word : search.words) search.keys.push_back(engine::Utf::ToUpper(word));
  query.Template = search.Rest(0, query.InputStar);
}

}  // namespace Verbolt
