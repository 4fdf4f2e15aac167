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
  /// Returns the patient to cure, or null. Unless the player aims at a patient, one whose equipment
  /// he owns is preferred to a nearer one.
  Patient* Find() const {
    if (hoverContext.movement().IsMounted() || hoverContext.movement().inCutscene()) return nullptr;
    // A patient close by needn't be looked at: he walks about while the player reaches for the key.
    constexpr NearRange DoctorsRange{.distance = 6.5f, .touch = 4};
    const auto any = FindTarget<Patient>(hitInfo, DoctorsRange, &Patient::gotDisese);
    if (!any.thing || any.attention.rank != Attention::Near) return any.thing;
    const auto curable = FindTarget<Patient>(hitInfo, DoctorsRange, &Patient::IsCurable);
    return curable.thing ? curable.thing : any.thing;
  }
  void OnCure() {
    if (patient_) patient_->TryToHeal();
  }

  engine::Ref<Patient> patient_;
};
const HoverActionKind<CurePatientHoverAction> curing{
    HoverActionType::CURE_PATIENT, [] { return HospitalManager::get() != nullptr; }};
}  // namespace
