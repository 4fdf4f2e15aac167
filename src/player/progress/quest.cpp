/*
 * Creates world quests with ids from a stored counter, describes quests as text, and loads the
 * global list. Global makes each id equal its index, which lets Find look a quest up by plain
 * indexing.
 */
#include "player/progress/quest.h"

#include "engine/core/log.h"
#include "engine/store/store.h"

Quest Quest::ForWorld(const std::string& world, QuestType type, int prize, int stepsNeeded,
                      int queueNumber) {
  Quest quest;
  // The counter moves on in the store at once, so the next quest gets another id, whatever its
  // world.
  quest.id = engine::Store::GetInt(GENERATOR_KEY);
  engine::Store::Set(GENERATOR_KEY, quest.id + 1);
  quest.type = type;
  quest.prize = prize;
  quest.stepsNeeded = stepsNeeded;
  quest.questQueueNumber = queueNumber;
  quest.world = world;
  return quest;
}

std::string Quest::ToString() const {
  auto text =
      engine::Join("[Quest]  type: ", engine::NameOf(type), ", steps ", stepsNeeded, ", pI ");
  for (int parameter : paramatersInt) text += std::to_string(parameter) + " ";
  text += ", pS ";
  for (const auto& parameter : paramatersString) text += parameter + " ";
  return text;
}

std::shared_ptr<const QuestList> QuestList::Global() {
  auto list = engine::Load<QuestList>("quests/global-quests");
  if (!list) list = std::make_shared<QuestList>();
  for (int i = 0; i < int(list->quests.size()); ++i) {
    int& id = list->quests[i].id;
    if (id != i) engine::Log::Error("Global quest ", id, " has the wrong id: it must be ", i);
    // An entry at index 2 with id 5 is logged and becomes 2, the id under which Find returns it.
    id = i;
  }
  return list;
}

const Quest* QuestList::Find(int id) const {
  return id >= 0 && id < int(quests.size()) ? &quests[id] : nullptr;
}
