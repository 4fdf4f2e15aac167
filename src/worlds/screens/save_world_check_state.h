#pragma once

#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "worlds/screens/world_select_element.h"

namespace States {

class SaveWorldCheckConnector : public UIConnector {
 public:
  engine::Ref<WorldSelectElement> worldPrefabElement;  // shows the world in question
  engine::Ref<TranslateText> doYouWantToSaveText, youWillLose, acceptText, refuseText;
  engine::Ref<engine::Button> returnButton, acceptButton, refuseButton;
  DESCRIBE(SaveWorldCheckConnector, UIConnector, worldPrefabElement, doYouWantToSaveText,
           youWillLose, acceptText, refuseText, returnButton, acceptButton, refuseButton)
  REQUIRED(worldPrefabElement, doYouWantToSaveText, youWillLose, acceptText, refuseText,
           returnButton, acceptButton, refuseButton)
};

/// Neither answer closes the prompt by itself.
struct SaveWorldStartParameter : StartParameter {
  SaveWorldStartParameter(WorldDataPtr data, bool forSave, std::function<void()> onAccept,
                          std::function<void()> onRefuse)
      : data(std::move(data)),
        forSave(forSave),
        onAccept(std::move(onAccept)),
        onRefuse(std::move(onRefuse)) {}
  WorldDataPtr data;
  bool forSave;  // else for deleting it
  std::function<void()> onAccept, onRefuse;
};

/// Asks whether a world is to be saved, or deleted.
class SaveWorldCheckState : public PellmorUIState<SaveWorldCheckConnector> {
 public:
  DESCRIBE(SaveWorldCheckState, PellmorUIState<SaveWorldCheckConnector>)

  /// Asks whether the running world is to be saved, and goes on with the answer. Goes on at once
  /// if none is running.
  static void AskBeforeLeaving(std::function<void(bool save)> leave);

  void StartState(const StartParameterPtr& parameter) override;

 private:
  /// False in the edition that sells worlds: there the player must answer.
  static bool ShouldShowReturnButton();
};

}  // namespace States
