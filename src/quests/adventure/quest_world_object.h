#pragma once

#include "combat/health.h"
#include "interactive/interactive_object.h"
#include "quests/adventure/quest_data_item.h"

/// A person or object that opens a quest's dialogue when the player uses it.
class QuestWorldObjectBase : public InteractiveObject {
 public:
  int questId = -1;
  engine::Ref<engine::Object> marker;    // an optional object, shown until the quest is done
  engine::Ref<engine::Object> happyEnd;  // an optional object, shown once the quest is done
  bool questGiverPopOnDone = false;      // hides the giver once the quest is done
  DESCRIBE(QuestWorldObjectBase, InteractiveObject, questId, marker, happyEnd, questGiverPopOnDone)

  void OnStart() override;
  void OnUse() override;
  /// Whether `point` is in the bounds of its collider and the camera faces this object, so that the
  /// use key doesn't start a dialogue behind the player.
  bool Contains(engine::vec3 point) const override;

 private:
  void OnQuestUpdate(const QuestSystems::Adventure::QuestDataItem& quest);
};

/// Animates a quest giver: it turns and waves to a nearby player, cheers when its quest is done,
/// and hops aside while a vehicle stands in its place. It belongs on the object with the
/// QuestWorldObjectBase.
class QuestGiverMob : public engine::Component, public Pushable {
 public:
  /// The distance within which the quest giver waves and turns to the player.
  float sight = 11;
  DESCRIBE(QuestGiverMob, engine::Component, sight)

  void OnStart() override;
  void OnFrame() override;
  void Push(engine::vec3 speed) override;
  engine::Routine Hop(engine::vec3 to);

 private:
  engine::Routine StepAside(engine::vec3 position);
  void Gesture(const char* name) const;
  bool seesPlayer_ = false, hasSteppedAside_ = false;
};
