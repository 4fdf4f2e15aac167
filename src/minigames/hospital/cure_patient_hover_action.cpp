#include "minigames/hospital/patient.h"
#include "player/hover/hover_actions_connector.h"

namespace {
/// Offers to cure the patient that the player aims at, or one close in front of him.
class CurePatientHoverAction : public HoverAction {
 public:
  using HoverAction::HoverAction;

  void Update(const RaycastHitInfo& aim) override {
    HoverAction::Update(aim);
    patient_ = Find();
    if (patient_)
      hoverContext.onCureAction = ButtonAction::Of<&CurePatientHoverAction::OnCure>(*this);
  }

 private:
  /// Returns the patient to cure, or null. One who needs equipment that the player lacks is found
  /// only if the player aims at him; else it wouldn't be clear who needs it.
  Patient* Find() const {
    if (hoverContext.movement().IsMounted() || hoverContext.movement().inCutscene()) return nullptr;
    // A patient close by needn't be looked at: he walks about while the player reaches for the key.
    constexpr NearRange DoctorsRange{.distance = 6.5f, .touch = 4};
    const auto any = FindTarget<Patient>(hitInfo, DoctorsRange, &Patient::gotDisese);
    if (!any.thing || any.attention.rank != Attention::Near) return any.thing;
    return FindTarget<Patient>(hitInfo, DoctorsRange, &Patient::IsCurable).thing;
  }
  void OnCure() {
    if (patient_) patient_->TryToHeal();
  }

  engine::Ref<Patient> patient_;
};
const HoverActionKind<CurePatientHoverAction> curing{
    HoverActionType::CURE_PATIENT, [] { return HospitalManager::get() != nullptr; }};
}  // namespace
