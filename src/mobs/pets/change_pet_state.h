/*
 * Declares a screen for picking a pet while the world stays drawn behind it, and the connector
 * that holds its widgets. Its two endings, FinishState and OnQuit, both go through CallChosenPet.
 */
#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "mobs/pets/pets_fragment.h"

namespace States {

class ChangePetStateConnector : public UIConnector {
 public:
  engine::Ref<PetsFragment> pets;
  engine::Ref<engine::Button> applyButton;
  DESCRIBE(ChangePetStateConnector, UIConnector, pets, applyButton)
  REQUIRED(pets, applyButton)
};

/// The screen "Who comes along?", where the player picks a pet after choosing clothes.
class ChangePetState : public PellmorUIState<ChangePetStateConnector> {
 public:
  DESCRIBE(ChangePetState, PellmorUIState<ChangePetStateConnector>)

  bool hasBackground() const override { return false; }
  World world() const override { return {.drawn = true}; }

  void StartState(const StartParameterPtr& parameter) override;
  engine::Button* WayOut() const override { return connector()->applyButton; }
  void UnfreezeState() override;
  void FinishState() override;
  void OnQuit() override { CallChosenPet(); }

 private:
  // Destroys the pets fragment that StartState initialised; does nothing if there is no connector.
  void CallChosenPet() const;
};

}  // namespace States
