/*
 * Finds the popup to show in a state and marks it in the store, so that later searches pass over
 * it. Asking whether to show one changes nothing, but fetching its settings marks it as shown, so
 * the question has to come first. Lists of state names and of links are both split into words at
 * blanks.
 */
#include "framework/config/modules/policy_popup_module.h"

#include "engine/store/store.h"
#include "framework/states/state.h"

namespace Common::Managers {

REGISTER_MODULE(PolicyPopupModule)

namespace {
/// Removes the first word from the front of the text and returns it. Returns "" if no word is left.
std::string_view NextWord(std::string_view& text) {
  constexpr auto blanks = " \t\n";
  // With only blanks left the search gives npos; the minimum turns that into the text's size, as
  // removing more than that is undefined.
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  auto word = text.substr(0, text.find_first_of(blanks));
  text.remove_prefix(word.size());
  return word;
}

std::string ShownKey(int popup) { return "policy.popup.shown." + std::to_string(popup); }
}  // namespace

std::string ParseMultiURL(std::string_view text) {
  std::vector<std::string_view> pieces;
  for (auto word = NextWord(text); !word.empty(); word = NextWord(text)) pieces.push_back(word);
  if (pieces.empty()) return "";
  return std::string(pieces[engine::Random::Range(0, static_cast<int>(pieces.size()))]);
}

// The lowest number wins among the popups that name the state, or "*" for any state, and have not
// been shown yet. Returns -1 if there is none.
int PolicyPopupModule::FindFor(const States::State& state) const {
  const std::string& name = state.GetType().shortName;
  for (int i = 0; i < MAX_POPUPS; ++i) {
    std::string_view names = GetStatesToShowIn(i);
    for (auto word = NextWord(names); !word.empty(); word = NextWord(names))
      if ((word == name || word == "*") && !engine::Store::GetInt(ShownKey(i))) return i;
  }
  return -1;
}

bool PolicyPopupModule::ShouldShowInState(const States::State& state) const {
  return FindFor(state) >= 0;
}

PolicyPopupData PolicyPopupModule::GetSettingsForState(const States::State& state) {
  int i = FindFor(state);
  if (i < 0) return {};
  // Marked when the settings are handed out, and only after the search, which would otherwise skip
  // this very popup.
  engine::Store::Set(ShownKey(i), 1);
  engine::Store::WriteSoon();
  return {ShouldShowCheckbox(i), ParseMultiURL(GetUrl(i)), GetMessageKey(i)};
}

}  // namespace Common::Managers
