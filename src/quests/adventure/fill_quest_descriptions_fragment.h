#pragma once

#include "engine/graphics/sprite.h"
#include "framework/states/fragment.h"
#include "quests/adventure/quest_data_item.h"

namespace States {

/// A panel that lists the accepted and finished adventure quests. Its rows have a
/// QuestDescriptionElement.
class FillQuestDescriptionsFragment : public FillScrollListFragment {
 public:
  std::shared_ptr<engine::Sprite> unfinishedQuest, finishedQuest;
  engine::Ref<engine::Object> nothingYet;  // shown when the list is empty; optional
  DESCRIBE(FillQuestDescriptionsFragment, FillScrollListFragment, unfinishedQuest, finishedQuest,
           nothingYet)

  void Init(std::shared_ptr<FragmentStartParameter> parameter) override;
  /// Fills the list with these quests, sorted by progress, finished ones first.
  void Fill(std::vector<QuestSystems::Adventure::QuestDataItem> quests);
};

}  // namespace States
