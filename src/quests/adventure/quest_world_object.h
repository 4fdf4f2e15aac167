#pragma once

#include "combat/health.h"
#include "interactive/interactive_object.h"
#include "quests/adventure/quest_data_item.h"

/// Somebody or something in the world that talks about a quest.
class QuestWorldObjectBase : public InteractiveObject {
 public:
  int questId = -1;
  engine::Ref<engine::Object> marker;    // seen from afar until the quest is done; may be absent
  engine::Ref<engine::Object> happyEnd;  // seen from then on; may be absent
  bool questGiverPopOnDone = false;      // he goes then
  DESCRIBE(QuestWorldObjectBase, InteractiveObject, questId, marker, happyEnd, questGiverPopOnDone)

  void OnStart() override;
  void OnUse() override;
  /// Who doesn't see him wants something else.
  bool Contains(engine::vec3 point) const override;

 private:
  void OnQuestUpdate(const QuestSystems::Adventure::QuestDataItem& quest);
};

/// The manners of a person with a wish: turns to the player who comes near, waves to him, jumps for
/// joy when the wish has come true, and makes room for a car, for as long as it stands in his
/// place. On the object with the QuestWorldObjectBase.
class QuestGiverMob : public engine::Component, public Pushable {
 public:
  float sight = 11;
  DESCRIBE(QuestGiverMob, engine::Component, sight)

  void OnStart() override;
  void OnFrame() override;
  void Push(engine::vec3 speed) override;

 private:
  engine::Routine StepAside(engine::vec3 place);
  engine::Routine Hop(engine::vec3 to);
  void Gesture(const char* name) const;
  bool sees_ = false, isAside_ = false;
};
