/*
 * Keeps the quests in a table by id and stores them as a list of JSON texts, one for each quest.
 * Saved quests must be loaded before Merge adds the definitions: TryToLoad doesn't replace entries
 * that are already in the table, while Merge updates them and keeps their state.
 */
#include "quests/adventure/quests_data.h"

#include "engine/core/log.h"

namespace QuestSystems::Adventure {

namespace JSONHelper = Common::Utils::JSONHelper;

bool QuestLoader::TryToLoad(QuestTable& quests) const {
  for (const std::string& text : *record_) {
    try {
      if (auto quest = JSONHelper::Deserialize<QuestDataItem>(text))
        quests.try_emplace(quest->questId, *quest);
    } catch (const std::exception& error) {
      // An unreadable entry is skipped, so the others still load.
      engine::Log::Error("An adventure quest can't be read: ", error.what(), "\n", text);
    }
  }
  // Tells whether anything was stored, even if none of it could be read.
  return !record_->empty();
}

void QuestLoader::Save(const QuestTable& quests) {
  record_->clear();
  for (const auto& [id, quest] : quests) record_->push_back(JSONHelper::ToCompactJSON(quest));
  record_.SaveNow();
}

void QuestLoader::DeleteAll() {
  engine::Store::Delete(PREFS_ADVENTURE_QUESTS_KEY);
  engine::Store::WriteSoon();
  // Without this, TryToLoad would bring the deleted quests back from memory.
  record_->clear();
}

QuestDataItem* QuestsData::GetQuest(int id) {
  auto quest = quests_.find(id);
  return quest == quests_.end() ? nullptr : &quest->second;
}

void QuestsData::Merge(const std::vector<QuestDataItem>& definitions) {
  for (const QuestDataItem& definition : definitions) {
    // Quests in the table that have no definition stay unchanged.
    auto [quest, isNew] = quests_.try_emplace(definition.questId, definition);
    if (!isNew) quest->second.Edit(definition);
  }
}

bool QuestsData::AddNewQuest(QuestDataItem quest) {
  if (quest.questId < 0) quest.questId = GetNewId();
  // Copied because the quest itself is handed over in the next line, and the error message still
  // needs the id.
  const int id = quest.questId;
  if (quests_.try_emplace(id, std::move(quest)).second) return true;
  engine::Log::Error("[QuestData] : Cannot add quest (id:", id, ")! Duplicate id!");
  return false;
}

int QuestsData::GetNewId() const {
  // Finds the lowest free id: with 0, 1 and 3 taken, it is 2.
  int id = 0;
  while (quests_.contains(id)) ++id;
  return id;
}

std::vector<QuestDataItem> QuestsData::GetActiveQuests() const {
  std::vector<QuestDataItem> active;
  for (const auto& [id, quest] : quests_)
    if (quest.IsListed()) active.push_back(quest);
  return active;
}

void QuestsData::DebugQuestData() const {
  for (const auto& [id, quest] : quests_) engine::Log::Info(quest.ToString());
}

void QuestsData::Clear() {
  quests_.clear();
  loader_.DeleteAll();
}

}  // namespace QuestSystems::Adventure
