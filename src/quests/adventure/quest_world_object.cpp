/*
 * Connects quests to objects in the world. QuestWorldObjectBase opens the dialogue of its quest
 * and shows or hides objects as the quest's state changes. QuestGiverMob listens to the same
 * `onQuestUpdate` event, finds its quest through the QuestWorldObjectBase on its object, and plays
 * gestures. When a vehicle pushes it, a routine hops aside, waits until the place is free and hops
 * back, and `hasSteppedAside_` blocks further pushes until then.
 */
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
  // The event reports only later changes, so the present state is applied here. A giver that
  // disappears after its quest is thus hidden at once if the quest is already done.
  if (const QuestDataItem* quest = quests.GetQuest(questId)) OnQuestUpdate(*quest);
}

void QuestWorldObjectBase::OnUse() {
  if (!Manager::Contains<AdventureQuestManager>()) return;
  auto& quests = Manager::Get<AdventureQuestManager>();
  if (!quests.BelongsToLastDialogue()) quests.OnPlayerInteraction(questId);
}

bool QuestWorldObjectBase::Contains(vec3 point) const {
  constexpr float MinCosine = 0.6f;  // the camera faces the object if the angle's cosine is larger
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !InteractiveObject::Contains(point)) return false;
  const engine::Object& eyes = camera->Owner();
  // Heights are dropped, so looking up or down doesn't matter. The limit of 0.6 is an angle of
  // about 53 degrees: an object 4 units ahead and 3 aside gives 0.8 and passes, one 2 ahead and 3
  // aside gives about 0.55 and fails.
  const vec3 level(1, 0, 1), offset = (Owner().Position() - eyes.Position()) * level;
  return glm::dot(engine::Normalized(offset), engine::Normalized(eyes.Forward() * level)) >
         MinCosine;
}

void QuestWorldObjectBase::OnQuestUpdate(const QuestDataItem& quest) {
  const bool isDone = quest.questState == EQuestState::afterDone;
  if (marker) marker->SetActive(!isDone && quest.questState != EQuestState::disabled);
  if (happyEnd) happyEnd->SetActive(isDone);
  if (isDone && questGiverPopOnDone) Owner().SetActive(false);
}

void QuestGiverMob::OnStart() {
  if (!Manager::Contains<AdventureQuestManager>()) return;
  // Unlike QuestWorldObjectBase, this doesn't look at the present state, so starting beside a
  // finished quest causes no cheer by itself.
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
  const engine::vec3 offset = player->Owner().Position() - Owner().Position();
  const float distance = glm::length(offset);
  // The exchange stores the new value and returns the old one, so the wave comes only in the frame
  // in which the player enters the range.
  if (!std::exchange(seesPlayer_, distance < sight) && seesPlayer_) Gesture("wave");
  if (!seesPlayer_ || distance < 0.5f) return;
  const auto toPlayer = engine::FromEuler({0, glm::degrees(std::atan2(offset.x, offset.z)), 0});
  // Turns by a share of the remaining angle, about 7% at 60 frames per second. The cap prevents
  // overshooting in frames longer than a quarter of a second.
  const float fraction = std::min(engine::Clock::Delta() * 4, 1.0f);
  Owner().SetRotation(glm::slerp(Owner().Rotation(), toPlayer, fraction));
}

void QuestGiverMob::Push(vec3 speed) {
  constexpr float Distance = 2.6f;  // units that the quest giver steps aside for a vehicle
  const Player* driver = Player::get();
  const vec3 here = Owner().Position();
  // A giver may stand in a flower, where Standing::Fits would be false.
  const bool isOnGround = Standing::At(here + engine::Up * 0.5f) == Standing::Matter::Air &&
                          Standing::At(here - engine::Up * 0.5f) != Standing::Matter::Air;
  if (hasSteppedAside_ || !driver || !isOnGround) return;
  const vec3 forward = engine::Normalized((here - driver->Feet()) * vec3(1, 0, 1));
  vec3 sideways = glm::cross(engine::Up, forward);
  // Tries the side that `speed` leans to first. With `forward` at (0, 0, 1), `sideways` is (1, 0,
  // 0), and a speed of (-2, 0, 5) flips it to (-1, 0, 0).
  if (glm::dot(sideways, speed) < 0) sideways = -sideways;
  // The nearest standing place may lie back towards the start, so it must gain more than 1.3 of
  // the 2.6 units. If neither side has one, the flag stays unset and the next push tries again.
  for (const vec3 direction : {sideways, -sideways})
    if (const auto position = Standing::Nearest(here + Distance * direction, {});
        position && glm::dot(*position - here, direction) > Distance / 2) {
      hasSteppedAside_ = true;
      StartRoutine(StepAside(*position));
      return;
    }
}

engine::Routine QuestGiverMob::StepAside(vec3 position) {
  constexpr float WaitTime = 2;  // seconds between two checks whether the quest giver can return
  constexpr vec3 Room(1.5f, 1.5f, 1.5f);  // the size of the box that must be free of vehicles
  // Must be read before the first hop, as it is the place to return to.
  const vec3 home = Owner().Position();
  co_await Hop(position);
  const engine::Physics::Filter vehicles{engine::Layer::Mask(engine::Layer::Vehicle),
                                         engine::Triggers::Ignored};
  // Waits at least once before looking, then repeats while a vehicle overlaps the box. Other
  // bodies, such as a player on foot, don't delay the return.
  do co_await engine::Seconds(WaitTime);
  while (
      !engine::Physics::Overlap(engine::Physics::Box{home + engine::Up, Room}, vehicles).empty());
  co_await Hop(home);
  hasSteppedAside_ = false;
}

engine::Routine QuestGiverMob::Hop(vec3 to) {
  // The hop takes Duration seconds, and is Height units high.
  constexpr float Duration = 0.35f, Height = 0.9f;
  const vec3 from = Owner().Position();
  for (float fraction = 0; fraction < 1;) {
    co_await engine::NextFrame();
    fraction = std::min(fraction + engine::Clock::Delta() / Duration, 1.0f);
    // The added height is a parabola that is 0 at both ends and 0.9 halfway (0.9 * 4 * 0.5 * 0.5).
    // As the fraction is capped at 1, the hop ends at `to`.
    Owner().SetPosition(glm::mix(from, to, fraction) +
                        Height * 4 * fraction * (1 - fraction) * engine::Up);
  }
}

void QuestGiverMob::Gesture(const char* name) const {
  if (auto* animator = Owner().GetInChildren<engine::Animator>()) animator->SetTrigger(name);
}
