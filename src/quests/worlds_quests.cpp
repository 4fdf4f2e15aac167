/*
 * Keeps the list of active quests for one world and tops it up by weighted random draws. Loading,
 * regenerating and replacing all change the list, then call FillUp() and save. FillUp() asks
 * Candidates() which kinds fit now, draws one and picks its target or animal. The rules say what
 * the land and the player allow, while the model can narrow the targets and override weights and
 * values per world or type. LoadQuestListForWorld() must come first, because the other steps work
 * on the world it sets.
 */
#include "quests/worlds_quests.h"

#include <algorithm>

#include "common/core/collections.h"
#include "common/core/conversions.h"
#include "crafting/crafting_manager.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "player/progress/player_quests.h"

namespace Store = engine::Store;

const std::string& QuestsModel::WorldsParameters::For(ParameterType type) const {
  static const std::string none;
  switch (type) {
    case ParameterType::Block:
      return blocks_list;
    case ParameterType::Resource:
      return resources_list;
    case ParameterType::Craftable:
      return craftable_list;
    default:
      return none;
  }
}

void WorldsQuests::LoadQuestListForWorld(const std::string& worldId) {
  worldId_ = worldId;
  list_ = Common::Utils::StoredRecord<std::vector<Quest>>(questListWorldKey());
  // With nothing stored, -1 makes FillUp() give the first quest the number 0.
  questListNumber_ = Store::GetInt(questListWorldKey() + "_max", -1);
  for (Quest& quest : *list_) quest.world = worldId;
  // A finished quest stays even if it could not be done any more, so the player can still claim
  // its prize.
  std::erase_if(*list_, [this](const Quest& quest) {
    return !PlayerQuests::get().IsReadyForClaim(quest) && !CanBeDone(quest);
  });
  FillUp();
  SaveQuestList();
  PrintCurrentQuests();
}

void WorldsQuests::GenerateNewQuestList() {
  list_->clear();
  questListNumber_ = -1;
  FillUp();
  SaveQuestList();
}

void WorldsQuests::Replace(const Quest& quest) {
  // The id is copied because `quest` may refer to an element of this list, which erasing would
  // overwrite. With the old quest gone, FillUp() may draw the same kind again.
  std::erase_if(*list_, [id = quest.id](const Quest& other) { return other.id == id; });
  FillUp();
  SaveQuestList();
}

void WorldsQuests::PrintCurrentQuests() const {
  engine::Log::Info("#######");
  for (const Quest& quest : *list_)
    engine::Log::Info(engine::NameOf(quest.type), " ", quest.stepsNeeded);
  engine::Log::Info("#######");
}

void WorldsQuests::SpawnResources(engine::vec3 lootPosition, int currencyValue) {
  using Common::Managers::Manager;
  if (!Manager::Contains<CraftingManager>()) return;
  for (int i = 0; i < currencyValue; ++i)
    Manager::Get<CraftingManager>().SpawnRandomResource(lootPosition, true);
}

void WorldsQuests::SaveQuestList() {
  list_.Save();
  // The number is stored beside the list, since the quests left in the list need not include the
  // latest one.
  Store::Set(questListWorldKey() + "_max", questListNumber_);
}

ParameterType WorldsQuests::ParameterOf(const QuestKind& kind) {
  return kind.IsAboutCraftables() ? ParameterType::Craftable : GetNeededParameter(kind.questType);
}

const QuestsModel::WorldsParameters* WorldsQuests::Pools() const {
  auto world =
      std::ranges::find(model.questParams, worldId_, &QuestsModel::WorldsParameters::world_id);
  return world == model.questParams.end() ? nullptr : &*world;
}

// Narrows what is in reach to the ids that the model lists for this world. Reachable ids 3, 5 and
// 8 with the list "5,8,9" leave 5 and 8. A world without an entry, or with an empty list,
// restricts nothing.
std::vector<int> WorldsQuests::TargetsOf(const QuestKind& kind) const {
  const ParameterType parameter = ParameterOf(kind);
  auto targets = rules.targets(parameter);
  if (kind.IsAboutCraftables()) rules.keepSuiting(kind, targets);
  const auto* world = Pools();
  if (!world || world->For(parameter).empty()) return targets;
  const auto allowed = Split(std::string_view(world->For(parameter)), ',');
  std::erase_if(targets, [&](int target) {
    return std::ranges::none_of(allowed, [&](auto id) { return ToNumber<int>(id) == target; });
  });
  return targets;
}

std::vector<std::string> WorldsQuests::Animals() const {
  auto animals = rules.animals();
  if (const auto* world = Pools(); world && !world->animals.empty())
    std::erase_if(animals,
                  [&](const auto& name) { return !std::ranges::count(world->animals, name); });
  return animals;
}

bool WorldsQuests::CanBeDone(const Quest& quest) const {
  const int done = PlayerQuests::get().GetWorldQuestProgress(quest.GenerateWorldId());
  // Only the remaining steps count: a quest for 5 with 3 done needs 2 more.
  if (quest.stepsNeeded - done > rules.stepsLeft(quest.type)) return false;
  // Several kinds can share a quest type, so one suitable kind is enough.
  return std::ranges::any_of(rules.kinds, [&](const QuestKind& kind) {
    if (kind.questType != quest.type || !rules.landHas(kind.needs)) return false;
    const ParameterType parameter = ParameterOf(kind);
    if (parameter == ParameterType::None) return true;
    if (parameter == ParameterType::Animal)
      return !quest.paramatersString.empty() &&
             std::ranges::count(Animals(), quest.paramatersString[0]) > 0;
    return std::ranges::count(TargetsOf(kind), quest.Target()) > 0;
  });
}

// Besides the same type, a shared picture also counts as active, which keeps two quests that look
// alike out of the list. Kinds without a picture clash by type only.
bool WorldsQuests::IsActive(const QuestKind& kind) const {
  return std::ranges::any_of(*list_, [&](const Quest& quest) {
    auto other = std::ranges::find(rules.kinds, quest.type, &QuestKind::questType);
    return quest.type == kind.questType ||
           (other != rules.kinds.end() && other->picture && other->picture == kind.picture);
  });
}

// The result refers into the model or to `kind` itself, so it is valid only as long as they are.
const QuestValueGenerator& WorldsQuests::GetGenerator(const QuestKind& kind) const {
  const auto fromModel = model.questList.find(engine::NameOf(kind.questType));
  if (fromModel != model.questList.end()) return fromModel->second;
  return kind;
}

std::vector<WorldsQuests::Candidate> WorldsQuests::Candidates(int number) const {
  std::vector<Candidate> candidates;
  auto world = model.questDistribution.find(worldId_);
  for (const QuestKind& kind : rules.kinds) {
    Candidate candidate{&kind, kind.questWeight, {}, {}};
    if (world != model.questDistribution.end()) {
      auto weight = world->second.find(engine::NameOf(kind.questType));
      // Once a world has its own distribution, a kind missing from it gets weight 0 and drops out
      // below, and firstNumber is not consulted.
      candidate.weight = weight == world->second.end() ? 0 : weight->second;
    } else if (number < kind.firstNumber) {
      continue;
    }
    if (candidate.weight <= 0 || IsActive(kind) || !rules.landHas(kind.needs) ||
        GetGenerator(kind).GetStepsForQuest(number) > rules.stepsLeft(kind.questType))
      continue;
    if (ParameterOf(kind) == ParameterType::Animal) {
      candidate.animals = Animals();
      if (candidate.animals.empty()) continue;
    } else if (ParameterOf(kind) != ParameterType::None) {
      candidate.targets = TargetsOf(kind);
      if (candidate.targets.empty()) continue;
    }
    candidates.push_back(std::move(candidate));
  }
  return candidates;
}

// Stops when the list is full, the world's limit of passed quests is reached or no kind fits, so
// the list may stay short. Candidates are computed anew in each round, because the quest just
// added rules out its own kind.
void WorldsQuests::FillUp() {
  while (std::ssize(*list_) < numberOfActiveQuests &&
         PlayerQuests::get().GetQuestCountPassedInWorld(worldId_) < rules.questLimit(worldId_)) {
    const int number = std::max(questListNumber_ + 1, 0);
    const auto candidates = Candidates(number);
    if (candidates.empty()) return;
    float sum = 0;
    for (const auto& candidate : candidates) sum += candidate.weight;
    // The roll walks through the weights: with weights 1 and 3, a roll of 2.5 leaves 1.5 after the
    // first and falls below 0 at the second, which is drawn. The check for the last candidate
    // keeps rounding from running past the end.
    float roll = engine::Random::Range(0.0f, sum);
    auto drawn = candidates.begin();
    while ((roll -= drawn->weight) > 0 && drawn + 1 != candidates.end()) ++drawn;

    const QuestValueGenerator& values = GetGenerator(*drawn->kind);
    list_->push_back(Quest::ForWorld(worldId_, drawn->kind->questType,
                                     values.GetPriceForQuest(number),
                                     values.GetStepsForQuest(number), number));
    if (!drawn->targets.empty()) list_->back().paramatersInt = {GetRandomItem(drawn->targets)};
    if (!drawn->animals.empty()) list_->back().paramatersString = {GetRandomItem(drawn->animals)};
    // Advancing inside the loop gives the next quest a higher number, from which its steps and
    // price are computed.
    questListNumber_ = number;
  }
}
