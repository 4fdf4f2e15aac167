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

  std::string defaultText;  // when there is no translation
  std::string translationKey;
  TransformationMode transformation = TransformationMode::UNTOUCHED;
  DESCRIBE(TranslateText, engine::Component, defaultText, translationKey, transformation)

  /// Changes the text before it is shown, after all visitors that were added before. Returns the
  /// number by which it is removed.
  int AddVisitor(OnVisitText visitor);
  void RemoveVisitor(int visitor);
  void ClearVisitors();
  /// Call it when a field was changed.
  void ForceRefresh();

  void OnCreated() override { ForceRefresh(); }

 private:
  std::vector<std::pair<int, OnVisitText>> onVisitTexts_;
  int lastVisitor_ = 0;
};
DESCRIBE_ENUM_IN(TranslateText, TransformationMode, UNTOUCHED, TO_UPPER, TO_LOWER, TO_TITLE_CASE,
                 FIRST_LETTER_UPPER)

/// Each word begins with a large letter and goes on with small ones. WORDS OF LARGE LETTERS stay.
std::string ToTitleCase(std::string_view text);
/// The same for sentences: the first letter, and each one after a mark that ends a sentence.
std::string FirstLetterUpper(std::string_view text);
