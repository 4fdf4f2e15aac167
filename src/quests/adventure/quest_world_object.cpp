#include "quests/adventure/quest_world_object.h"

#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "quests/adventure/adventure_quest_manager.h"

using Common::Managers::Manager;
using QuestSystems::Adventure::EQuestState;
using QuestSystems::Adventure::QuestDataItem;

REGISTER_COMPONENT(QuestWorldObjectBase)
REGISTER_COMPONENT(QuestGiverMob)

void QuestWorldObjectBase::OnStart() {
  if (!Manager::Contains<AdventureQuestManager>()) return;
  auto& quests = Manager::Get<AdventureQuestManager>();
  quests.onQuestUpdate.Add(*this, [this](const QuestDataItem& quest) {
    if (quest.questId == questId) OnQuestUpdate(quest);
  });
  if (const QuestDataItem* quest = quests.GetQuest(questId)) OnQuestUpdate(*quest);
}

void QuestWorldObjectBase::OnUse() {
  if (Manager::Contains<AdventureQuestManager>())
    Manager::Get<AdventureQuestManager>().OnPlayerInteraction(questId);
}

void QuestWorldObjectBase::OnQuestUpdate(const QuestDataItem& quest) {
  const bool isDone = quest.questState == EQuestState::afterDone;
  if (marker) marker->SetActive(!isDone && quest.questState != EQuestState::disabled);
  if (happyEnd) happyEnd->SetActive(isDone);
  if (isDone && questGiverPopOnDone) Owner().SetActive(false);
}

void QuestGiverMob::OnStart() {
  if (!Manager::Contains<AdventureQuestManager>()) return;
  Manager::Get<AdventureQuestManager>().onQuestUpdate.Add(
      *this, [this](const QuestDataItem& quest) {
        const auto* own = Owner().Get<QuestWorldObjectBase>();
        if (own && own->questId == quest.questId && quest.questState == EQuestState::afterDone)
          Gesture("cheer");
      });
}

void QuestGiverMob::OnFrame() {
  const Player* player = Player::get();
  if (!player) return;
  const engine::vec3 way = player->Owner().Position() - Owner().Position();
  const float far = glm::length(way);
  if (!std::exchange(sees_, far < sight) && sees_) Gesture("wave");
  if (!sees_ || far < 0.5f) return;
  const auto ahead = engine::FromEuler({0, glm::degrees(std::atan2(way.x, way.z)), 0});
  const float part = std::min(engine::Clock::Delta() * 4, 1.0f);
  Owner().SetRotation(glm::slerp(Owner().Rotation(), ahead, part));
}

void QuestGiverMob::Gesture(const char* name) const {
  if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger(name);
}
