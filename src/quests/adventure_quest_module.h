#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The errands that people in the worlds give to the player.
class AdventureQuestModule : public ModelModule {
 public:
  struct Definition {
    int questId = 0;
    std::string questName;  // of the script that is spoken
    int rewardType = 0;     // 1: resources
    int rewardItemId = 0;
    int rewardQty = 0;
    int requirementId = 0;  // the resource that is asked for
    int requirementQty = 0;
  };

  AdventureQuestModule();

  std::vector<Definition> DownloadedQuests() const;

 private:
  static constexpr int DeclaredSlots = 15, Slots = 35;
};

}  // namespace Common::Managers
