#include "minigames/hospital/patient.h"

#include "common/core/fill_in.h"
#include "common/scene/camera_handle.h"
#include "common/scene/renderers_bounds.h"
#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "minigames/hospital/cure_patient_state.h"
#include "minigames/hospital/hospital_module.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "screens/popups/toast_manager.h"

REGISTER_COMPONENT(Patient)

using namespace Common::Managers;

void Patient::OnCreated() {
  const auto& hospital = *HospitalManager::get();
  sign_ = engine::Instantiate(*hospital.patientEquipmentIcon, &Owner());
  sign_->SetLocalPosition(engine::Up * mob().Height() + hospital.patientEquipmentIconOffset);
  GetDisese();
}

void Patient::GetDisese() { GetDisese(HospitalManager::get()->GetDisese()); }

void Patient::GetDisese(PatientConfig illness) {
  patientConfig_ = std::move(illness);
  gotDisese_ = true;
  ShowDisese();
}

engine::Object* Patient::Figure() const {
  if (!person()) return Owner().Find("figure");
  auto* graphic = Owner().GetInChildren<PlayerGraphic>();
  return graphic ? &graphic->Owner() : nullptr;
}

/// Moves and scales the symptom, which is modelled for a person's head, to an animal's head.
void Patient::FitToHead(const engine::Object& head) {
  // The depth of a person's head and the height of its middle, in units.
  constexpr float Depth = 0.5f, Middle = 0.25f;
  const auto* model = head.Get<engine::Model>();
  if (!model || !model->mesh) return;
  const engine::Bounds bounds = model->mesh->GetBounds();
  symptomScale_ = std::clamp(bounds.size.z / Depth, 0.6f, 1.0f);
  symptomPlace_ = {0, bounds.center.y - Middle * symptomScale_,
                   bounds.Max().z - Depth / 2 * symptomScale_};
  symptom_->SetLocalPosition(symptomPlace_);
  symptom_->SetLocalScale(engine::vec3(symptomScale_));
}

void Patient::ShowDisese() {
  engine::Destroy(symptom_);
  if (!gotDisese_) return;
  const auto& needed = HospitalManager::get()->upgrades[patientConfig_.upgradeIdNeededToHeal];
  sign_->Find("equipment")->Get<engine::SpriteRenderer>()->sprite = needed.icon;
  sign_->Find("star")->SetActive(patientConfig_.isSuperstar);
  ShowHealth();
  engine::Object* head = Figure() ? Figure()->Find("head") : nullptr;
  if (!head || !patientConfig_.symptom) return;
  symptom_ = engine::Instantiate(*patientConfig_.symptom, head);
  if (!person()) FitToHead(*head);
}

float Patient::HeadShare() const {
  // The blanket in the portrait covers this much below the chin, as a fraction of the head.
  constexpr float Covered = 0.2f;
  using Common::Utils::RenderersBounds::MaximumBounds;
  const engine::Object* figure = Figure();
  const engine::Object* head = figure ? figure->Find("head") : nullptr;
  const auto* model = head ? head->Get<engine::Model>() : nullptr;
  if (!model || !model->mesh) return 1;
  const engine::Bounds whole = MaximumBounds(*figure);
  const float top = figure->Position().y + whole.Max().y;
  const float chin = model->mesh->GetBounds().Transformed(head->Matrix()).Min().y;
  return std::min((top - chin) * (1 + Covered) / whole.size.y, 1.0f);
}

void Patient::ShowHealth() {
  if (gotDisese_) sign_->Find("health")->SetLocalScale({health().hp() / health().maxHp, 1, 1});
}

void Patient::OnPhysicsStep() {
  // The part of his maximal health that a patient loses at each interval.
  constexpr float LossFraction = 0.01f;
  if (mob().IsTamed()) return;
  timer_ += engine::Clock::PhysicsDelta();
  if (timer_ <= HospitalModule::Current().GetPatientSickTimer()) return;
  timer_ = 0;
  HealthDrop(health().maxHp * LossFraction);
  if (!gotDisese_ &&
      health().hp() <= HospitalModule::Current().GetPatientSickNextTime() * health().maxHp)
    GetDisese();
}

/// Turns the sign above the patient to the camera, and enlarges it with the distance so that it
/// stays readable. It is hidden while a screen shows the patient's figure.
void Patient::OnLateFrame() {
  // The distances in units from which the sign grows, and from which its bar is hidden.
  constexpr float GrowsFrom = 7, BarRange = 14;
  constexpr float MaxScale = 4;
  sign_->SetActive(gotDisese_ && Figure());
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera || !gotDisese_) return;
  const float distance = glm::distance(camera->Owner().Position(), sign_->Position());
  sign_->SetRotation(camera->Owner().Rotation());
  sign_->SetLocalScale(engine::vec3(std::clamp(distance / GrowsFrom, 1.0f, MaxScale)));
  sign_->Find("bar")->SetActive(distance < BarRange);
  // Equipment that the player lacks is as dark here as in the list of what he can buy.
  constexpr engine::Color Missing{0.2f, 0.28f, 0.45f, 0.85f};
  sign_->Find("equipment")->Get<engine::SpriteRenderer>()->color =
      IsEquipmentThere() ? engine::Color(1) : Missing;
}

void Patient::HealthDrop(float amount) {
  constexpr float MinHp = 1;
  health().SetHp(std::max(health().hp() - amount, std::min(MinHp, health().hp())));
  ShowHealth();
}

bool Patient::IsEquipmentThere() const {
  return HospitalManager::get()->upgrades[patientConfig_.upgradeIdNeededToHeal].level > 0;
}

void Patient::AskForEquipment() const {
  using Common::Utils::FillIn;
  constexpr float SecondsToRead = 4;
  const auto& hospital = *HospitalManager::get();
  const int index = patientConfig_.upgradeIdNeededToHeal;
  const auto& needed = hospital.upgrades[index];
  const std::string name = TranslationsManager::GetText(needed.nameTranslationKey, needed.name);
  auto& toasts = Manager::Get<ToastManager>();
  toasts.ShowToast(TranslationsManager::GetText("hospital.toast.need.better.items",
                                                "You need better equipment to heal this npc."));
  const std::string advice =
      hospital.Check(index) == HospitalManager::Purchase::TooLowLevel
          ? FillIn(TranslationsManager::GetText("hospital.reach.level",
                                                "You can buy this at level {0}"),
                   needed.prestigeRequirement) +
                ": " + name
          : FillIn(TranslationsManager::GetText("hospital.save.up", "Save up for this: {0}"), name);
  toasts.ShowToast(advice, SecondsToRead);
}

void Patient::TryToHeal() {
  auto& hospital = *HospitalManager::get();
  if (!gotDisese_) return;
  if (!IsEquipmentThere()) return AskForEquipment();
  if (const Player* doctor = Player::get(); doctor && person()) {
    const engine::vec3 direction = doctor->Feet() - mob().groundPosition();
    person()->TurnTowards({direction.x, 0, direction.z}, 360);
  }
  hospital.SetPatient(*this);
  Manager::Get<StateMachineManager>().PushState<States::CurePatientState>();
}

void Patient::ShowProgress(float progress) {
  constexpr float InitialScale = 1.15f, FinalScale = 0.45f;
  const auto* model = symptom_ ? symptom_->Get<engine::Model>() : nullptr;
  if (!model || !model->mesh) return;
  const float scale = std::lerp(InitialScale, FinalScale, progress);
  symptom_->SetLocalScale(engine::vec3(symptomScale_ * scale));
  // The symptom shrinks towards its own middle. Towards the neck, it would vanish in the head.
  symptom_->SetLocalPosition(symptomPlace_ +
                             (1 - scale) * symptomScale_ * model->mesh->GetBounds().center);
}

void Patient::HealUp() {
  health().SetHp(health().maxHp);
  timer_ = 0;
  healedSoFar = 0;
  gotDisese_ = false;
  ShowDisese();
}

/// Stands still for these seconds, with a sound. A person makes the gesture, and an animal jumps up
/// with the speed `hop` in units a second.
void Patient::React(float seconds, const char* gesture, float hop, const char* sound) const {
  mob().DisableBehaviourTree(seconds);
  if (person())
    person()->Gesture(gesture);
  else
    mob().SetVelocity(engine::Up * hop);
  Gameplay::Audio::MixersManager::Play(sound);
}

void Patient::Sneeze() const { React(2, "nod", 2, "patient_sneezes"); }

void Patient::Laugh() const {
  constexpr float Seconds = 3;
  React(Seconds, "cheer", 4, "patient_laughs");
  if (engine::Object* confetti = engine::Instantiate("effects/confetti", &Owner())) {
    confetti->SetLocalPosition(engine::Up * mob().Height());
    confetti->GetOrAdd<Common::Behaviours::DestroyAfter>().delay = Seconds;
  }
}
