#include "quests/adventure/quest_world_object.h"

#include "common/scene/camera_handle.h"
#include "engine/animation/animator.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "voxel/core/standing.h"

using Common::Managers::Manager;
using engine::vec3;
namespace Standing = Dunmarl::Standing;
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

bool QuestWorldObjectBase::Contains(vec3 point) const {
  constexpr float InPicture = 0.6f;  // cosine of the angle to the middle, to the sides alone
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !InteractiveObject::Contains(point)) return false;
  const engine::Object& eyes = camera->Owner();
  const vec3 level(1, 0, 1), way = (Owner().Position() - eyes.Position()) * level;
  return glm::dot(engine::Normalized(way), engine::Normalized(eyes.Forward() * level)) > InPicture;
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

void QuestGiverMob::Push(vec3 speed) {
  constexpr float Far = 2.6f;
  const Player* driver = Player::get();
  const vec3 here = Owner().Position();
  if (isAside_ || !driver || !Standing::Fits(here, {})) return;
  const vec3 ahead = engine::Normalized((here - driver->Feet()) * vec3(1, 0, 1));
  vec3 aside = glm::cross(engine::Up, ahead);
  if (glm::dot(aside, speed) < 0) aside = -aside;
  for (const vec3 way : {aside, -aside})
    if (const auto place = Standing::Nearest(here + Far * way, {});
        place && glm::dot(*place - here, way) > Far / 2) {
      isAside_ = true;
      StartRoutine(StepAside(*place));
      return;
    }
}

engine::Routine QuestGiverMob::StepAside(vec3 place) {
  constexpr float Waits = 2;
  constexpr vec3 Room(1.5f, 1.5f, 1.5f);
  const vec3 home = Owner().Position();
  co_await Hop(place);
  const engine::Physics::Filter vehicles{engine::Layer::Mask(engine::Layer::Vehicle),
                                         engine::Triggers::Ignored};
  do co_await engine::Seconds(Waits);
  while (
      !engine::Physics::Overlap(engine::Physics::Box{home + engine::Up, Room}, vehicles).empty());
  co_await Hop(home);
  isAside_ = false;
}

engine::Routine QuestGiverMob::Hop(vec3 to) {
  constexpr float Length = 0.35f, High = 0.9f;  // seconds; units
  const vec3 from = Owner().Position();
  for (float part = 0; part < 1;) {
    co_await engine::NextFrame();
    part = std::min(part + engine::Clock::Delta() / Length, 1.0f);
    Owner().SetPosition(glm::mix(from, to, part) + High * 4 * part * (1 - part) * engine::Up);
  }
}

void QuestGiverMob::Gesture(const char* name) const {
  if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger(name);
}
