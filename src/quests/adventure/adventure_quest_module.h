#pragma once

#include "framework/config/model_module.h"
#include "quests/adventure/quest_data_item.h"

namespace Common::Managers {

/// Reads the definitions of adventure quests from the settings "quest.adv.<slot>.*". The slot is
/// the quest's id.
class AdventureQuestModule : public ModelModule {
 public:
  AdventureQuestModule();

  std::vector<QuestSystems::Adventure::QuestDataItem> DownloadedQuests() const;

 private:
  static constexpr int DeclaredSlots = 15, Slots = 35;
};

}  // namespace Common::Managers
