#include "minigames/hospital/patient.h"
#include "mobs/pets/pettable.h"
#include "player/hover/hover_actions_connector.h"

namespace {
/// Heals who is aimed at, or stands right before the player.
class CurePatientHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    patient_ = Find();
    const auto cure = ButtonAction::Of<&CurePatientHoverAction::OnCure>(*this);
    if (patient_)
      hoverContext.onCureAction = cure;
    else
      hoverContext.DisableCureAction(cure);
  }

 private:
  Patient* Find() const {
    if (hoverContext.movement().IsMounted() || hoverContext.movement().inCutscene()) return nullptr;
    Patient* found = hitInfo.collider ? hitInfo.collider->Owner().GetInParents<Patient>() : nullptr;
    if (found && found->gotDisese()) return found;
    // Rather somebody he can help than one who is nearer.
    constexpr float Reach = 7;
    for (bool able : {true, false}) {
      const Pettable* near = Pettable::AheadWho(
          [able](const Pettable& one) {
            const auto* patient = one.Owner().Get<Patient>();
            return patient && patient->gotDisese() && !one.tamed() &&
                   patient->IsEquipmentThere() == able;
          },
          Reach);
      if (near) return near->Owner().Get<Patient>();
    }
    return nullptr;
  }
  void OnCure() {
    if (patient_) patient_->TryToHeal();
  }

  engine::Ref<Patient> patient_;
};
const HoverActionKind<CurePatientHoverAction> curing{
    HoverActionType::CURE_PATIENT, 31, [] { return HospitalManager::get() != nullptr; }};
}  // namespace
