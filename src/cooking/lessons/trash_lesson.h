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
  enum class Stage { SeeTable, TakeFromBox, PutOnTable, SeeTrash, TakeFromTable, ThrowAway, Over };

  void FollowTheCook();
  /// Returns `step` changed so that a tap advances the lesson to `next`, without sending the cook
  /// anywhere.
  LessonStep OnlyExplain(LessonStep step, Stage next);

  Stage stage_ = Stage::SeeTable;
  engine::Ref<BaseIngredientDevice> box_;
  engine::Ref<StorageDeviceSlot> slot_;
  engine::Ref<TrashDevice> trash_;
};

}  // namespace Cooking
