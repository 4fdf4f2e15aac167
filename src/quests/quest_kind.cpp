/*
 * Collects the quest kinds from the files under quests/kinds, leaving out those that need English
 * when the device's language is Chinese.
 */
#include "quests/quest_kind.h"

#include <algorithm>

#include "engine/device.h"

std::vector<QuestKind> QuestKinds::All() {
  std::vector<QuestKind> all;
  for (const auto& file : engine::LoadAll<QuestKinds>("quests/kinds"))
    std::ranges::copy_if(file->kinds, std::back_inserter(all), [](const QuestKind& kind) {
      return !kind.needsEnglish || engine::Device::Language() != "zh";
    });
  return all;
}
