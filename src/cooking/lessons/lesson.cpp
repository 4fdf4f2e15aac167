/*
 * Builds the lesson step whose tap sends the cook to an object, provided that the object is still
 * there and the cook has nothing queued.
 */
#include "cooking/lessons/lesson.h"

#include "cooking/work_controller.h"

namespace Cooking {

LessonStep LessonStep::SendCookTo(ITapObject& target, const CookingBaseObject& shown,
                                  std::string text) {
  return {.element = shown.Owner(),
          .text = std::move(text),
          .items = {shown.sprite},
          .tapped = [target = engine::Ref<ITapObject>(target)] {
            Worker& cook = *WorkController::Current().worker;
            if (target && cook.Queue().empty()) cook.Tap(*target);
          }};
}

}  // namespace Cooking
