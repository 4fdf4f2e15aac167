#pragma once

#include "framework/config/model_module.h"
#include "quests/adventure/quest_data_item.h"

namespace Common::Managers {

/// The wishes that people in the worlds have, as they are configured: a slot for each.
class AdventureQuestModule : public ModelModule {
 public:
  AdventureQuestModule();

  std::vector<QuestSystems::Adventure::QuestDataItem> DownloadedQuests() const;

 private:
  static constexpr int DeclaredSlots = 15, Slots = 35;
};

}  // namespace Common::Managers
