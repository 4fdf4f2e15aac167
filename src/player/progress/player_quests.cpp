/*
 * Keeps quest progress in maps while the game runs and converts it to and from one stored record.
 * Global quests are keyed by number and finish once; world quests are keyed by text, and their
 * steps can still change after they finish. Setters mark the data as changed, and SaveToPrefs
 * writes it and clears the mark. Travel totals stay in record_ itself, next to the counts already
 * reported.
 */
#include "player/progress/player_quests.h"

#include <algorithm>

#include "common/core/stored_record.h"
#include "player/inventory/player_data.h"

using Common::Utils::RecordForm, Common::Utils::StoredRecord;

namespace {
constexpr auto Key = "player.quests";
}

PlayerQuests& PlayerQuests::get() { return PlayerData::get().playerQuests; }

PlayerQuests PlayerQuests::LoadFromPlayerPrefs() {
  PlayerQuests quests;
  quests.record_ = *StoredRecord<Record>(Key);
  // Taking the lists out of record_ leaves them empty there. SaveToPrefs appends the maps to a
  // copy of record_, so entries left behind would be saved twice.
  for (const auto& [id, steps] : std::exchange(quests.record_.questProgressArray, {})) {
    quests.currentQuestProgress_.insert_or_assign(id, steps);
    const Quest* quest = quests.list_->Find(id);
    // The set of passed quests isn't stored but worked out again from the steps. Progress for an
    // id that the quest list lacks is kept, yet doesn't count as passed.
    if (quest && steps >= quest->stepsNeeded) quests.passedQuest_.insert(id);
  }
  for (auto& entry : std::exchange(quests.record_.worldQuestProgressArray, {}))
    quests.currentWorldQuestProgress_.insert_or_assign(entry.id, entry);
  return quests;
}

void PlayerQuests::SaveToPrefs() {
  Record record = record_;
  for (const auto& [id, steps] : currentQuestProgress_)
    record.questProgressArray.push_back({id, steps});
  for (const auto& [id, progress] : currentWorldQuestProgress_)
    record.worldQuestProgressArray.push_back(progress);
  StoredRecord<Record>(Key, RecordForm::OneLine).Save(std::move(record));
  changed_ = false;
}

int PlayerQuests::GetQuestProgress(int id) const {
  auto entry = currentQuestProgress_.find(id);
  return entry == currentQuestProgress_.end() ? 0 : entry->second;
}

int PlayerQuests::GetValueNeededToUnlocks(int id) const {
  const Quest* quest = list_->Find(id);
  return quest ? quest->stepsNeeded - GetQuestProgress(id) : 0;
}

bool PlayerQuests::IsQuestPassed(const std::vector<int>& questIds) const {
  return std::ranges::all_of(questIds, [this](int id) { return IsQuestPassed(id); });
}

bool PlayerQuests::SetQuestProgress(const Quest& quest, int value) {
  if (IsQuestPassed(quest.id)) return false;
  currentQuestProgress_[quest.id] = value;
  changed_ = true;
  // With 10 steps needed, a value of 9 returns false and 12 returns true. After that, calls for
  // this quest return early and the steps stay at 12.
  return value >= quest.stepsNeeded && passedQuest_.insert(quest.id).second;
}

int PlayerQuests::GetWorldQuestProgress(const std::string& id) const {
  auto entry = currentWorldQuestProgress_.find(id);
  return entry == currentWorldQuestProgress_.end() ? 0 : entry->second.steps;
}

bool PlayerQuests::SetWorldQuestProgress(const Quest& quest, int value) {
  // The first report creates the entry and fills in its id and stepsNeeded; later ones find it and
  // leave both alone.
  auto [entry, added] = currentWorldQuestProgress_.try_emplace(quest.GenerateWorldId());
  WorldQuestProgress& progress = entry->second;
  if (added) {
    progress.id = entry->first;
    progress.stepsNeeded = quest.stepsNeeded;
  }
  progress.steps = value;
  changed_ = true;
  // `passed` is set only once the value suffices, and its old value tells whether this is the
  // first time. It stays set if the steps drop later, so the total counts each entry once.
  const bool finished = value >= quest.stepsNeeded && !std::exchange(progress.passed, true);
  if (finished) ++record_.totalWorldQuestPassed;
  // Listeners run last, so they see the new steps and total. They are called even if the value is
  // unchanged.
  onWorldQuestChange(quest);
  return finished;
}

int PlayerQuests::GetQuestCountPassedInWorld(const std::string& worldUniqueId) const {
  // An empty id would otherwise match keys that end with their first dot.
  if (worldUniqueId.empty()) return 0;
  return int(std::ranges::count_if(currentWorldQuestProgress_, [&](const auto& entry) {
    const std::string& id = entry.first;
    // The world id is what follows the first dot: the key "7.cave" counts for the world "cave".
    const auto dot = id.find('.');
    return entry.second.passed && dot != id.npos &&
           id.compare(dot + 1, id.npos, worldUniqueId) == 0;
  }));
}

int PlayerQuests::CheckIncreaseOfWalkinQuest(Quests::Way way, float distance) {
  auto count = [&](double& total, int& lastInformed) {
    total += distance;
    changed_ = true;
    // From a total of 4.8 with 4 reported, a step of 0.4 makes 5.2: 5 is noted and 1 returned. The
    // next 0.4 makes 5.6, which isn't above 6, so it returns 0. A step of 2.6 then makes 8.2,
    // notes 8 and returns 3.
    if (total <= lastInformed + 1) return 0;
    lastInformed = int(total);
    return int(std::ceil(distance));
  };
  Record& r = record_;
  switch (way) {
    case Quests::Way::WALKING:
      return count(r.totalWalkingDistance, r.lastInformedWalk);
    case Quests::Way::SWIMMING:
      return count(r.totalSwimDistance, r.lastInformedSwim);
    case Quests::Way::FLYING:
      return count(r.totalFlyingDistance, r.lastInformedFly);
    case Quests::Way::RIDING:
      return count(r.totalMountWalkingDistance, r.lastInformedMountWalk);
    case Quests::Way::DRIVING:
      return count(r.totalVehicleDistance, r.lastInformedVehicle);
  }
  return 0;
}

std::string PlayerQuests::PrintCurrentWorldQuests() const {
  std::string text;
  for (const auto& [id, progress] : currentWorldQuestProgress_)
    text += id + " | " + Common::Utils::JSONHelper::ToJSON(progress) + "\n";
  return text;
}
