#pragma once

#include <vector>

#include "common/core/ordered_map.h"
#include "common/core/stored_record.h"
#include "quests/adventure/quest_data_item.h"

namespace QuestSystems::Adventure {

/// All wishes by their ids, in the order in which they came.
using QuestTable = Common::Utils::OrderedMap<int, QuestDataItem>;

/// Keeps the table: a list of texts, one for each quest.
class QuestLoader {
 public:
  static constexpr const char* PREFS_ADVENTURE_QUESTS_KEY = "adventureQuestData";

  /// False if nothing is stored. Of two quests with one id the first counts; one that can't be read
  /// is left out.
  bool TryToLoad(QuestTable& quests) const;
  void Save(const QuestTable& quests);
  void DeleteAll();

 private:
  Common::Utils::StoredRecord<std::vector<std::string>> record_{PREFS_ADVENTURE_QUESTS_KEY,
                                                                Common::Utils::RecordForm::OneLine};
};

/// The wishes that are configured, with what the player did for them.
class QuestsData {
 public:
  /// As they were stored.
  QuestsData() { loader_.TryToLoad(quests_); }

  const QuestTable& quests() const { return quests_; }
  /// None if there is no such quest.
  QuestDataItem* GetQuest(int id);
  /// Takes what is configured over, and keeps how far the player is.
  void Merge(const std::vector<QuestDataItem>& definitions);
  /// One without an id gets a new one. False if there is a quest with its id.
  bool AddNewQuest(QuestDataItem quest);
  /// The lowest one that is free.
  int GetNewId() const;
  void DeleteQuest(int id) { quests_.erase(id); }
  /// Copies of those that the player knows of, the finished ones too.
  std::vector<QuestDataItem> GetActiveQuests() const;
  /// Logs every quest.
  void DebugQuestData() const;

  void Save() { loader_.Save(quests_); }
  /// Nobody wishes anything any more, nor remembers.
  void Clear();

 private:
  QuestTable quests_;
  QuestLoader loader_;
};

}  // namespace QuestSystems::Adventure
