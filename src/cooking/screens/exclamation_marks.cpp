/*
 * Shows a badge at most once per key and takes it down again by key. A stored list of keys decides
 * whether a badge may still appear, while a list in memory holds the live badges. Clearing a badge
 * leaves its key in the store, so the badge doesn't come back.
 */
#include "cooking/screens/exclamation_marks.h"

#include <algorithm>

#include "common/core/stored_record.h"
#include "engine/core/template.h"

namespace ExclamationMarkController {
namespace {

struct ExclamationMarkData {
  std::string key;
  DESCRIBE(ExclamationMarkData, void, key)
};
Common::Utils::StoredRecord<std::vector<ExclamationMarkData>> shown{"exclamation.mark.data"};

std::vector<std::pair<std::string, engine::Ref<engine::Object>>> currentMarks;

}  // namespace

engine::Object& CreateMark(engine::Object& parent) {
  static const auto look = "cooking/screens/exclamation-mark";
  return engine::Instantiate(*engine::Load<engine::Template>(look), &parent);
}

engine::Object* ShowExclamationMark(const std::string& key, engine::Object& parent) {
  if (std::any_of(shown->begin(), shown->end(), [&](const auto& mark) { return mark.key == key; }))
    return nullptr;
  shown->push_back({key});
  shown.Save();
  currentMarks.emplace_back(key, CreateMark(parent));
  return currentMarks.back().second;
}

void ClearMarksWithKey(const std::string& key) {
  // An entry whose reference has become empty is dropped too, whatever its key.
  std::erase_if(currentMarks, [&](const auto& mark) {
    if (mark.first == key) engine::Destroy(mark.second.Get());
    return mark.first == key || !mark.second;
  });
}

}  // namespace ExclamationMarkController
