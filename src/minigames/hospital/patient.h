#pragma once

#include "minigames/hospital/hospital_manager.h"
#include "mobs/human_mob.h"

/// A person or an animal of the land that is ill, or was. One sees it from afar, and a sign over
/// him says what he needs. Nobody dies of it; who was healed falls ill again one day.
class Patient : public engine::Component {
 public:
  DESCRIBE(Patient, engine::Component)

  float healedSoFar = 0;  // where a doctor left him in the middle of his cure, 0..100

  bool gotDisese() const { return gotDisese_; }
  const PatientConfig& patientConfig() const { return patientConfig_; }

  bool IsEquipmentThere() const;
  /// The player wants to. He may lack the equipment.
  void TryToHeal();
  void HealthDrop(float amount);
  void HealUp();
  void Laugh() const;
  /// What one sees of his illness shrinks while he is healed, 0..1.
  void ShowProgress(float part);
  /// Falls ill.
  void GetDisese();
  void GetDisese(PatientConfig illness);

  /// What is seen of him. None while a screen has borrowed a person's body.
  engine::Object* Figure() const;

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;

 private:
  void ShowDisese();
  void FitToHead(const engine::Object& head);
  void ShowHealth();
  AnimalMob& mob() const { return *Owner().Get<AnimalMob>(); }
  HumanMob* person() const { return dynamic_cast<HumanMob*>(&mob()); }
  Health& health() const { return *Owner().Get<Health>(); }

  PatientConfig patientConfig_;
  bool gotDisese_ = false;
  float timer_ = 0;  // seconds since he lost health
  engine::Ref<engine::Object> sign_, symptom_;
  float symptomScale_ = 1;
};
