#include "engine/core/object.h"
#include "ports/quests.h"

/// On a tab: shows the mark when a quest asks for something in the panel of its name.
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
