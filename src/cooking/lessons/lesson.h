#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "cooking/game_product.h"

namespace Cooking {

/// One step of a kitchen lesson: what is highlighted, what the chef says, and what a tap does.
struct LessonStep {
  /// The step's highlighted object; the rest of the screen is darkened.
  engine::Ref<engine::Object> element;
  std::string text;  // what the chef says, already translated
  /// The pictures that illustrate the step, shown in a row with "+" between them.
  std::vector<std::shared_ptr<engine::Sprite>> items;
  /// A picture shown after `items` and an "=" sign; may be null.
  std::shared_ptr<engine::Sprite> result{};
  std::function<void()> tapped{};           // called when the player taps the highlighted `element`
  std::shared_ptr<engine::Sprite> order{};  // the ordered dish, shown as a reminder; may be null

  /// Returns a step whose tap sends the cook to `target`. It highlights and pictures `shown`.
  static LessonStep SendCookTo(ITapObject& target, const CookingBaseObject& shown,
                               std::string text);
  bool LooksLike(const LessonStep& other) const {
    return element == other.element && text == other.text && items == other.items;
  }
};

/// Base of the kitchen's lessons. A lesson works out its step from the state of the kitchen in
/// every frame, so it never waits for something that has already happened.
class Lesson {
 public:
  virtual ~Lesson() = default;
  /// Returns what the player should do now, or nothing when the lesson is over.
  virtual std::optional<LessonStep> GenerateTutorialStep() = 0;
};

}  // namespace Cooking
