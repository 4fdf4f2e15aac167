/*
 * Builds a label's text in fixed steps: look up the key, fall back on defaultText, pass the result
 * through the visitors in turn, then change the letter case. Adding or removing visitors repeats
 * all of this from the key, so edits don't pile up. The two case functions work on UTF-16 units
 * and convert back at the end.
 */
#include "framework/config/translate_text.h"

#include "engine/core/utf.h"
#include "framework/config/translations_manager.h"

namespace Utf = engine::Utf;

REGISTER_COMPONENT(TranslateText)

int TranslateText::AddVisitor(OnVisitText visitor) {
  // Numbers start at 1 and are not reused, even after ClearVisitors.
  onVisitTexts_.emplace_back(++lastVisitor_, std::move(visitor));
  ForceRefresh();
  return lastVisitor_;
}

void TranslateText::RemoveVisitor(int visitor) {
  std::erase_if(onVisitTexts_, [&](const auto& entry) { return entry.first == visitor; });
  ForceRefresh();
}

void TranslateText::ClearVisitors() {
  onVisitTexts_.clear();
  ForceRefresh();
}

void TranslateText::ForceRefresh() {
  auto* label = Owner().Get<engine::Text>();
  if (!label) throw std::runtime_error("\"" + Owner().Name() + "\" has no Text to translate");
  auto text = Common::Managers::TranslationsManager::GetText(translationKey, "");
  if (text.empty()) text = defaultText;
  for (const auto& [number, visit] : onVisitTexts_) text = visit(text);
  switch (transformation) {
    case TransformationMode::UNTOUCHED:
      break;
    case TransformationMode::TO_UPPER:
      text = Utf::ToUpper(text);
      break;
    case TransformationMode::TO_LOWER:
      text = Utf::ToLower(text);
      break;
    case TransformationMode::TO_TITLE_CASE:
      text = ToTitleCase(text);
      break;
    case TransformationMode::FIRST_LETTER_UPPER:
      text = FirstLetterUpper(text);
      break;
  }
  label->text = std::move(text);
}

std::string ToTitleCase(std::string_view text) {
  std::u16string units = Utf::To16(text);
  // Characters without two cases, such as digits or Chinese ones, separate words and stay as they
  // are.
  auto isLetter = [](char16_t c) { return Utf::ToUpper(c) != Utf::ToLower(c); };
  for (std::size_t start = 0, end; start < units.size(); start = end) {
    end = start + 1;
    if (!isLetter(units[start])) continue;
    bool allLarge = units[start] == Utf::ToUpper(units[start]);
    // The apostrophe belongs to the word, so "don't" becomes "Don't" and not "Don'T".
    for (; end < units.size() && (isLetter(units[end]) || units[end] == u'\''); ++end)
      allLarge &= units[end] == Utf::ToUpper(units[end]);
    if (allLarge) continue;
    units[start] = Utf::ToUpper(units[start]);
    for (std::size_t i = start + 1; i < end; ++i) units[i] = Utf::ToLower(units[i]);
  }
  return Utf::To8(units);
}

std::string FirstLetterUpper(std::string_view text) {
  constexpr std::u16string_view marks = u".?!";
  std::u16string units = Utf::To16(text);
  for (std::size_t i = 0; i < units.size(); ++i) {
    // In "hi. YOU" the Y at 4 follows a space at 3 and a full stop at 2, so the result is "Hi.
    // You".
    bool first =
        i == 0 || (i > 2 && units[i - 1] == u' ' && marks.find(units[i - 2]) != marks.npos);
    units[i] = first ? Utf::ToUpper(units[i]) : Utf::ToLower(units[i]);
  }
  return Utf::To8(units);
}
