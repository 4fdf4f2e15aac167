// Dancing with somebody who dances already.
#include "minigames/fair/at_machine.h"
#include "minigames/rhythm/danceable.h"
#include "minigames/rhythm/dancers.h"
#include "minigames/rhythm/rhythm_sounds.h"
#include "minigames/rhythm/rhythmic_minigame_state.h"
#include "mobs/pets/pettable.h"
#include "player/hover/hover_actions_connector.h"
#include "player/looks/human_representation.h"
#include "player/player.h"
#include "ports/hospital.h"
#include "ports/quests.h"
#include "voxel/core/engine.h"

using Common::Managers::Manager;
using engine::vec3, engine::Object;
using enum Gameplay::Audio::GameSound;

namespace {
class DanceScene : public RhythmScene {
 public:
  DanceScene(PlayerGraphic& player, PlayerGraphic& mob, Pettable* mobPettable)
      : playerHumanRep_(&player), mob_(mob), pet_(mobPettable) {
    const Object& partner = mob.Owner();
    const vec3 place = partner.Position() + vec3(0, 0.75f, 0);
    vec3 way = Player::get()->Owner().Position() - place;
    way.y = 0;
    way = length(way) > 0.1f ? normalize(way) : engine::Forward;
    const vec3 side = cross(engine::Up, way);
    eyes_ = engine::CreateObject("Dance camera");
    eyes_->MoveToScene(partner.GetScene());
    const vec3 middle = place + side * 0.7f;
    eyes_->SetPosition(FreePlace(middle, way));
    eyes_->SetRotation(engine::LookRotation(middle - eyes_->Position()));
    if (!player_.Take(*eyes_, {})) return;
    playerHumanRep_.UIModeOn([&](Object& holder) {
      holder.SetLocalScale(vec3(1));
      holder.SetPosition(place + side * 1.4f);
      holder.SetRotation(engine::LookRotation(way - side * 0.5f));
    });
    player.ShowBodyAndLegs();
    home_ = partner.Rotation();
    mob.Owner().SetRotation(engine::LookRotation(way + side * 0.5f));
    const auto motion = engine::Load<engine::Controller>("rhythm/dance");
    dancers_.Add(player.animator(), motion);
    partner_.Add(mob.animator(), motion);
    ball_ = engine::Instantiate("rhythm/disco-ball");
    if (ball_) {
      ball_->MoveToScene(partner.GetScene());
      ball_->SetPosition(middle + vec3(0, 1.5f, 0));
    }
    Quests::get().IncreaseQuestOfType(QuestType::DanceXTimes, 1);
  }
  ~DanceScene() override {
    player_.LetGo();
    if (mob_) mob_->Owner().SetRotation(home_);
    engine::Destroy(ball_.Get());
    engine::Destroy(eyes_.Get());
  }

  GameType GetGameType() const override { return GameType::DANCE; }
  bool CanGoOn() const override { return mob_ && player_; }

  void SetTempo(float speed) override {
    dancers_.SetTempo(speed);
    partner_.SetTempo(speed);
  }
  void OnBeat(int) override {
    dancers_.Beat();
    partner_.Beat();
  }
  /// The partner shows the move first.
  void OnSpawnBlob(int beatType) override {
    partner_.Move(beatType);
    PlayOnBeat(DANCE_GOOD, beatType, 0.5f);
  }
  void OnCorrectHit(int beatType) override {
    dancers_.Move(beatType);
    partner_.Move(beatType);
    PlayOnBeat(DANCE_GOOD, beatType);
  }
  void OnIncorrectHit(int) override {
    dancers_.All("fail");
    PlayOnBeat(DANCE_WRONG);
    if (pet_) pet_->DanceFail();
  }
  void OnBlobFall(int beatType) override { OnIncorrectHit(beatType); }
  void OnCorrectSequence() override {
    if (pet_) pet_->DanceTame(pet_->Owner(), {0, 1.2f, 0});
    PlayOnBeat(DANCE_CHEER);
  }
  void OnSuccessScene() override { End("success"); }
  void OnFailureScene() override { End("failure"); }

 private:
  void End(const char* trigger) {
    dancers_.All(trigger);
    partner_.All(trigger);
    if (trigger[0] == 's') PlayOnBeat(DANCE_CHEER);
  }
  /// As far before the two as there is air.
  static vec3 FreePlace(vec3 middle, vec3 way) {
    vec3 place = middle + way * 1.2f;
    for (float far = 1.6f; far <= 3.6f; far += 0.4f) {
      const vec3 next = middle + way * far + vec3(0, 0.35f, 0);
      if (Dunmarl::Engine::PositionToVoxelInfo(next).GetVoxel()) break;
      place = next;
    }
    return place;
  }

  engine::Ref<Object> eyes_, ball_;
  AtMachine player_;
  HumanRepresentation playerHumanRep_;
  engine::Ref<PlayerGraphic> mob_;
  engine::quat home_ = engine::NoTurn;  // as he stood before
  engine::Ref<Pettable> pet_;
  Dancers dancers_, partner_;
};

/// Asks a dancing person for a dance.
class DanceHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    const auto dance = ButtonAction::Of<&DanceHoverAction::OnDance>(*this);
    if (Partner() && AtMachine::CanTake())
      hoverContext.onUseAction = dance;
    else
      hoverContext.DisableUseAction(dance);
  }

 private:
  /// Aimed at, or right before the player.
  Danceable* Partner() const {
    const engine::Component* near[] = {hitInfo.collider.Get(), Pettable::Ahead(false),
                                       Pettable::Ahead(true)};
    for (const engine::Component* one : near)
      if (auto* dancer = one ? one->Owner().GetInParents<Danceable>() : nullptr)
        if (dancer->isDancing() && !Hospital::get().IsIll(dancer->Owner())) return dancer;
    return nullptr;
  }
  void OnDance() {
    Danceable* partner = Partner();
    PlayerGraphic* player = Player::Figure();
    auto* graphic = partner ? partner->Owner().GetInChildren<PlayerGraphic>() : nullptr;
    if (!player || !graphic) return;
    auto start = std::make_shared<States::RhythmicMinigameStateStartParameter>();
    start->graphicScene =
        std::make_shared<DanceScene>(*player, *graphic, partner->Owner().Get<Pettable>());
    Manager::Get<Common::Managers::StateMachineManager>().PushState<States::RhythmicMinigameState>(
        start);
  }
};
const HoverActionKind<DanceHoverAction> dancing{HoverActionType::TALK_MOBS, 26};
}  // namespace
