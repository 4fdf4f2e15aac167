#include "quests/quest_kind.h"

std::vector<QuestKind> QuestKinds::All() {
  std::vector<QuestKind> all;
  for (const auto& file : engine::LoadAll<QuestKinds>("quests/kinds"))
    all.insert(all.end(), file->kinds.begin(), file->kinds.end());
  return all;
}
