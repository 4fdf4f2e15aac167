#pragma once

#include <functional>

#include "engine/canvas/text.h"

/// Puts the translation of a key into the Text of its object.
///
///   <Text/> <TranslateText translationKey="menu.play" defaultText="Play"/>
class TranslateText : public engine::Component {
 public:
  enum class TransformationMode {
    UNTOUCHED,
    TO_UPPER,
    TO_LOWER,
    TO_TITLE_CASE,
    FIRST_LETTER_UPPER
  };
  using OnVisitText = std::function<std::string(const std::string&)>;

  std::string defaultText;  // shown if there is no translation
  std::string translationKey;
  TransformationMode transformation = TransformationMode::UNTOUCHED;
  DESCRIBE(TranslateText, engine::Component, defaultText, translationKey, transformation)

  /// Adds a callback that edits the text before it is shown; callbacks run in the order they were
  /// added. Returns an id for removing it.
  int AddVisitor(OnVisitText visitor);
  void RemoveVisitor(int visitor);
  void ClearVisitors();
  /// Translates and shows the text again. Call it after changing a field.
  void ForceRefresh();

  void OnCreated() override { ForceRefresh(); }

 private:
  std::vector<std::pair<int, OnVisitText>> onVisitTexts_;
  int lastVisitor_ = 0;
};
DESCRIBE_ENUM_IN(TranslateText, TransformationMode, UNTOUCHED, TO_UPPER, TO_LOWER, TO_TITLE_CASE,
                 FIRST_LETTER_UPPER)

/// Capitalises each word and lowers its other letters. Words that are all upper case stay so.
std::string ToTitleCase(std::string_view text);
/// Capitalises the first letter of each sentence, and lowers all other letters.
std::string FirstLetterUpper(std::string_view text);
