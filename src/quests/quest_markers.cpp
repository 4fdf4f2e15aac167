#include "quests/quest_markers.h"

#include <set>

#include "combat/strike.h"
#include "common/scene/camera_handle.h"
#include "engine/bodies/colliders.h"
#include "engine/core/template.h"
#include "player/progress/player_quests.h"
#include "quests/quest_manager.h"

namespace {
/// Belongs on the child object that marks a creature as needed for a quest, so that it can be
/// found. The marker shrinks before the camera, where it would fill the picture.
struct QuestMarker : engine::Component {
  DESCRIBE(QuestMarker, engine::Component)
  void OnLateFrame() override {
    constexpr float Gone = 1, Whole = 3;  // distances from the camera
    const auto* camera = CameraHandle::Main();
    if (!camera) return;
    const float distance = glm::distance(camera->Owner().Position(), Owner().Position());
    Owner().SetLocalScale(engine::vec3(engine::Clamp01((distance - Gone) / (Whole - Gone))));
  }
};
REGISTER_COMPONENT(QuestMarker)

/// Returns the last unfinished world quest for which `matches` returns true, or null.
template <class Matches>
const Quest* FindUnfinished(const Matches& matches) {
  const Quest* found = nullptr;
  for (const Quest& quest : Common::Managers::Manager::Get<QuestManager>().GetCurrentWorldQuests())
    if (matches(quest) && !PlayerQuests::get().IsReadyForClaim(quest)) found = &quest;
  return found;
}

void SetQuestIndicator(engine::Object& creature) {
  if (creature.GetInChildren<QuestMarker>()) return;
  engine::Object* marker = engine::Instantiate("quests/marker", &creature);
  if (!marker) return;
  if (auto* box = creature.Get<engine::BoxCollider>())
    marker->SetLocalPosition(box->center + engine::Up * (box->size.y + 0.5f));
}

void RemoveQuestIndicator(engine::Object& creature) {
  if (auto* marker = creature.GetInChildren<QuestMarker>()) engine::Destroy(&marker->Owner());
}
}  // namespace

const Quest* QuestMarkers::ShouldHumanHaveIndicator() {
  using enum QuestType;
  static const std::set humanQuests{ChatXTimes, ChatXPeople, TalkXTimes, TalkXPeople,
                                    DateXTimes, DateXPeople, DanceXTimes};
  return FindUnfinished([](const Quest& quest) { return humanQuests.contains(quest.type); });
}

const Quest* QuestMarkers::ShouldMobHaveIndicator(const std::string& animal, bool tamed) {
  return FindUnfinished([&](const Quest& quest) {
    if (tamed) return false;  // strokes count only until an animal is tame
    return quest.type == QuestType::PetXTimes || quest.type == QuestType::Tame ||
           (quest.type == QuestType::TameOfX && !quest.paramatersString.empty() &&
            quest.paramatersString[0] == animal);
  });
}

void QuestMarkers::HandleMobIndicator(QuestCreature& creature) {
  engine::Object& object = dynamic_cast<engine::Component&>(creature).Owner();
  const Quest* quest = creature.IsHuman()
                           ? ShouldHumanHaveIndicator()
                           : ShouldMobHaveIndicator(creature.KindName(), creature.IsTamed());
  // Monsters and soldiers can be neither tamed nor talked to.
  const bool allowed = !dynamic_cast<IFighting*>(&creature) &&
                       (creature.IsHuman() ||
                        Common::Managers::Manager::Get<QuestManager>().allowIndicatorsForAnimals);
  if (quest && allowed && !creature.IsRidden())
    SetQuestIndicator(object);
  else
    RemoveQuestIndicator(object);
}

void QuestMarkers::CheckMobsIndicatorState() {
  for (QuestCreature* creature : engine::FindAll<QuestCreature>()) HandleMobIndicator(*creature);
}

namespace {
struct Marks : CreatureMarks {
  void HandleMobIndicator(QuestCreature& creature) override {
    if (Common::Managers::Manager::Contains<QuestManager>())
      QuestMarkers::HandleMobIndicator(creature);
  }
} marks;
}  // namespace
