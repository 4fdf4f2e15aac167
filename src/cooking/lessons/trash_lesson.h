#pragma once

#include "cooking/lessons/lesson.h"
#include "cooking/storage_device.h"

namespace Cooking {

/// Teaches the table and the trash can: the cook puts a pizza base on the table, takes it back and
/// throws it away. It ends at once in a kitchen that lacks one of the three, or a free table slot.
class TrashLesson : public Lesson {
 public:
  TrashLesson();
  std::optional<LessonStep> GenerateTutorialStep() override;

 private:
  enum class Stage { TakeFromBox, SeeTable, PutOnTable, TakeFromTable, SeeTrash, ThrowAway, Over };

  void FollowTheCook();
  /// Returns `step`, which explains what the cook does now, changed so that a tap also advances the
  /// lesson to `next`.
  LessonStep Before(Stage next, LessonStep step);

  Stage stage_ = Stage::TakeFromBox;
  engine::Ref<BaseIngredientDevice> box_;
  engine::Ref<StorageDeviceSlot> slot_;
  engine::Ref<TrashDevice> trash_;
};

}  // namespace Cooking
