#include "combat/weapons/point_to.h"
#include "minigames/hospital/patient.h"
#include "screens/play/hud_element.h"

namespace {
/// Leads the player to the nearest patient whom he can cure. It turns an arrow on the HUD towards
/// him, until the player stands before him.
class NextPatient : public States::HudElement {
 public:
  float radius = 270;                   // the arrow's distance from the middle of the screen
  engine::Ref<engine::Object> upright;  // the part of the arrow that doesn't turn with it
  DESCRIBE(NextPatient, HudElement, radius, upright)
  REQUIRED(upright)

  void Watch() override {
    // The patient changes only if another one is so much closer, in units. Otherwise the arrow
    // would jump to and fro between two patients who walk about.
    constexpr float MuchCloser = 3;
    const Player* player = Player::get();
    if (!player) return;
    // A hill makes the way longer: the player must walk around its steep sides.
    constexpr engine::vec3 Effort{1, 4, 1};
    auto distanceTo = [&](const Patient& patient) {
      return glm::length((patient.Owner().Position() - player->Feet()) * Effort);
    };
    if (patient_ && !patient_->IsCurable()) patient_ = nullptr;
    for (Patient* patient : engine::FindAll<Patient>())
      if (patient->IsCurable() &&
          (!patient_ || distanceTo(*patient) + MuchCloser < distanceTo(*patient_)))
        patient_ = patient;
  }
  bool Wanted() const override { return patient_ && !IsPlayerWith(*patient_); }
  void OnGui() override {
    if (!patient_ || !Player::get()) return;
    PointTo(Owner(), patient_->Owner().Position() - Player::get()->Feet(), radius);
    upright->SetAngles({0, 0, 0});
  }

 private:
  /// True if the patient is close by, or so near in front of the player that he can't be missed.
  static bool IsPlayerWith(const Patient& patient) {
    constexpr float Close = 3.5f, Near = 6, ConeCosine = 0.8f;
    const Player* player = Player::get();
    if (!player) return false;
    const engine::vec3 flat(1, 0, 1), offset = patient.Owner().Position() - player->Feet();
    const float distance = glm::length(offset);
    return distance < Close ||
           (distance < Near &&
            glm::dot(engine::Normalized(offset * flat),
                     engine::Normalized(player->Eyes().Forward() * flat)) > ConeCosine);
  }

  engine::Ref<Patient> patient_;
};
REGISTER_COMPONENT(NextPatient)
}  // namespace
