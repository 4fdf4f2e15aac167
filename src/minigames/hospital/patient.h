#pragma once

#include "minigames/hospital/hospital_manager.h"
#include "mobs/human_mob.h"

/// Makes a person or an animal a patient, with a visible symptom and a sign that shows the needed
/// equipment. A patient never dies of the illness, and falls ill again some time after a cure.
class Patient : public engine::Component {
 public:
  DESCRIBE(Patient, engine::Component)

  float healedSoFar = 0;  // the progress of a cure that the player left, 0..100; 0 if there is none

  bool gotDisese() const { return gotDisese_; }
  const PatientConfig& patientConfig() const { return patientConfig_; }

  bool IsEquipmentThere() const;
  /// True if the patient is ill, and the player owns what heals the illness.
  bool IsCurable() const { return gotDisese_ && IsEquipmentThere(); }
  /// Opens the cure screen, or shows a toast if the player lacks the equipment.
  void TryToHeal();
  void HealthDrop(float amount);
  void HealUp();
  void Laugh() const;
  /// Shows that a cure has failed, in a way that makes a child smile.
  void Sneeze() const;
  /// Shrinks the symptom as the cure's progress goes from 0 to 1.
  void ShowProgress(float progress);
  /// Makes the patient ill, with a random illness or with the given one.
  void GetDisese();
  void GetDisese(PatientConfig illness);

  /// Returns the patient's visible body, or null while a screen has borrowed it for a portrait.
  engine::Object* Figure() const;
  /// Returns the fraction of the figure's height that a portrait of the head shows, from the top of
  /// its hat and symptom down to the chin.
  float HeadShare() const;

  void OnCreated() override;
  void OnPhysicsStep() override;
  void OnLateFrame() override;

 private:
  void React(float seconds, const char* gesture, float hop, const char* sound) const;
  void AskForEquipment() const;
  void ShowDisese();
  void FitToHead(const engine::Object& head);
  void ShowHealth();
  AnimalMob& mob() const { return *Owner().Get<AnimalMob>(); }
  HumanMob* person() const { return dynamic_cast<HumanMob*>(&mob()); }
  Health& health() const { return *Owner().Get<Health>(); }

  PatientConfig patientConfig_;
  bool gotDisese_ = false;
  float timer_ = 0;  // seconds since the last loss of health
  engine::Ref<engine::Object> sign_, symptom_;
  float symptomScale_ = 1;
  engine::vec3 symptomPlace_{0};  // relative to the head
};
