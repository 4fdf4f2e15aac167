#pragma once

#include <vector>

#include "common/core/ordered_map.h"
#include "common/core/stored_record.h"
#include "quests/adventure/quest_data_item.h"

namespace QuestSystems::Adventure {

/// The adventure quests by id, in insertion order.
using QuestTable = Common::Utils::OrderedMap<int, QuestDataItem>;

/// Loads and saves the quest table, as a list with one JSON text for each quest.
class QuestLoader {
 public:
  static constexpr const char* PREFS_ADVENTURE_QUESTS_KEY = "adventureQuestData";

  /// Adds the stored quests to the table; returns false if nothing is stored. Unreadable quests and
  /// repeated ids are skipped.
  bool TryToLoad(QuestTable& quests) const;
  void Save(const QuestTable& quests);
  void DeleteAll();

 private:
  Common::Utils::StoredRecord<std::vector<std::string>> record_{PREFS_ADVENTURE_QUESTS_KEY,
                                                                Common::Utils::RecordForm::OneLine};
};

/// All adventure quests: their definitions merged with the saved progress.
class QuestsData {
 public:
  /// Loads the saved quests.
  QuestsData() { loader_.TryToLoad(quests_); }

  const QuestTable& quests() const { return quests_; }
  /// Returns the quest with this id, or null.
  QuestDataItem* GetQuest(int id);
  /// Adds new definitions and updates known quests, keeping their progress.
  void Merge(const std::vector<QuestDataItem>& definitions);
  /// Adds the quest, with a new id if it has none. Returns false if its id is taken.
  bool AddNewQuest(QuestDataItem quest);
  /// Returns the lowest unused id.
  int GetNewId() const;
  void DeleteQuest(int id) { quests_.erase(id); }
  /// Returns copies of the quests that the menu lists, finished ones included.
  std::vector<QuestDataItem> GetActiveQuests() const;
  /// Logs every quest.
  void DebugQuestData() const;

  void Save() { loader_.Save(quests_); }
  /// Removes all quests and deletes their saved progress.
  void Clear();

 private:
  QuestTable quests_;
  QuestLoader loader_;
};

}  // namespace QuestSystems::Adventure
