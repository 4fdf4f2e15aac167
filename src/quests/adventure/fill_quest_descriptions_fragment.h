#pragma once

#include "engine/graphics/sprite.h"
#include "framework/states/fragment.h"
#include "quests/adventure/quest_data_item.h"

namespace States {

/// A panel that lists the wishes that the player knows. Its elements have a QuestUIElement.
class FillQuestDescriptionsFragment : public FillScrollListFragment {
 public:
  std::shared_ptr<engine::Sprite> unfinishedQuest, finishedQuest;
  engine::Ref<engine::Object> nothingYet;  // seen in place of an empty list; may be absent
  DESCRIBE(FillQuestDescriptionsFragment, FillScrollListFragment, unfinishedQuest, finishedQuest,
           nothingYet)

  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  /// The finished ones first, and of the others those that are nearest to it.
  void Fill(std::vector<QuestSystems::Adventure::QuestDataItem> quests);
};

}  // namespace States
