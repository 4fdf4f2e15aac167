/*
 * Leads the player from the pizza base to the table and on to the trash can. Each request for a
 * step first compares the stage with the cook's hands, then builds the step for the stage reached.
 * In the two explanatory stages a tap moves the lesson on as well. The box, slot and trash can are
 * looked up once, on construction.
 */
#include "cooking/lessons/trash_lesson.h"

#include "cooking/work_controller.h"
#include "framework/config/translations_manager.h"

namespace Cooking {

TrashLesson::TrashLesson() {
  const WorkPlace& workPlace = *WorkController::Current().workPlace;
  // The second key counts only if the first finds no box.
  for (const char* key : {"pizza.base", "ingredient1"})
    if (!box_) box_ = dynamic_cast<BaseIngredientDevice*>(workPlace.Find(key));
  if (StorageDevice* table = workPlace.FindTable()) slot_ = table->FindFreeSlot();
  trash_ = workPlace.Owner().GetInChildren<TrashDevice>();
}

// Moves at most one stage per call, because consecutive changes need opposite states of the hands.
// Whatever the cook holds counts, not just a pizza base.
void TrashLesson::FollowTheCook() {
  using enum Stage;
  const bool holds = !WorkController::Current().worker->heldProducts().empty();
  if (stage_ == TakeFromBox && holds) stage_ = SeeTable;
  if ((stage_ == SeeTable || stage_ == PutOnTable) && !holds) stage_ = TakeFromTable;
  if (stage_ == TakeFromTable && holds) stage_ = SeeTrash;
  if ((stage_ == SeeTrash || stage_ == ThrowAway) && !holds) stage_ = Over;
}

LessonStep TrashLesson::Before(Stage next, LessonStep step) {
  // The new action keeps a copy of the old one, which must not be empty, and a plain `this`, so
  // the step must not be tapped after the lesson is gone.
  step.tapped = [this, next, sendCook = step.tapped] {
    stage_ = next;
    sendCook();
  };
  return step;
}

std::optional<LessonStep> TrashLesson::GenerateTutorialStep() {
  if (!box_ || !slot_ || !trash_) return {};
  FollowTheCook();
  constexpr auto GetText = Common::Managers::TranslationsManager::GetText;
  auto atTable = [this](std::string text) {
    return LessonStep::SendCookTo(*slot_, slot_->baseDevice(), std::move(text));
  };
  auto atTrash = [this](std::string text) {
    return LessonStep::SendCookTo(*trash_, *trash_, std::move(text));
  };
  switch (stage_) {
    using enum Stage;
    case TakeFromBox:
      return LessonStep::SendCookTo(*box_, *box_,
                                    GetText("cooking.tut.trash.2", "Take pizza base"));
    case SeeTable:
      return Before(PutOnTable, atTable(GetText("cooking.tut.trash.1",
                                                "If you need to put something down you can do it "
                                                "on this table")));
    case PutOnTable:
      return atTable(GetText("cooking.tut.trash.3", "Put it on the table"));
    case TakeFromTable:
      return atTable(GetText("cooking.tut.trash.5", "Take pizza base from the table"));
    case SeeTrash:
      return Before(ThrowAway, atTrash(GetText("cooking.tut.trash.4",
                                               "You can throw things away into the trashcan")));
    case ThrowAway:
      return atTrash(GetText("cooking.tut.trash.6", "Put it to trash"));
    case Over:
      break;
  }
  return {};
}

}  // namespace Cooking
