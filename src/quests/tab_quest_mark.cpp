#include "engine/core/object.h"
#include "ports/quests.h"

/// Shows a mark on a menu's tab if a quest asks for something in the tab's panel, which has the
/// same name as this object.
class TabQuestMark : public engine::Component {
 public:
  engine::Ref<engine::Object> mark;
  DESCRIBE(TabQuestMark, engine::Component, mark)
  REQUIRED(mark)

  void OnEnabled() override {
    mark->SetActive(Quests::get().IsPauseFragmentNotified(Owner().Name()));
  }
};
REGISTER_COMPONENT(TabQuestMark)
