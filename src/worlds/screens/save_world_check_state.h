#pragma once

#include "framework/config/translate_text.h"
#include "framework/states/pellmor_ui_state.h"
#include "worlds/screens/world_select_element.h"

namespace States {

class SaveWorldCheckConnector : public UIConnector {
 public:
  engine::Ref<WorldSelectElement> worldPrefabElement;  // shows the world to be saved or deleted
  engine::Ref<TranslateText> doYouWantToSaveText, youWillLose, acceptText, refuseText;
  engine::Ref<engine::Button> returnButton, acceptButton, refuseButton;
  DESCRIBE(SaveWorldCheckConnector, UIConnector, worldPrefabElement, doYouWantToSaveText,
           youWillLose, acceptText, refuseText, returnButton, acceptButton, refuseButton)
  REQUIRED(worldPrefabElement, doYouWantToSaveText, youWillLose, acceptText, refuseText,
           returnButton, acceptButton, refuseButton)
};

/// The start parameter of the prompt that asks whether to save or delete a world. `onAccept` and
/// `onRefuse` must close the prompt themselves.
struct SaveWorldStartParameter : StartParameter {
  SaveWorldStartParameter(WorldDataPtr data, bool forSave, std::function<void()> onAccept,
                          std::function<void()> onRefuse)
      : data(std::move(data)),
        forSave(forSave),
        onAccept(std::move(onAccept)),
        onRefuse(std::move(onRefuse)) {}
  WorldDataPtr data;
  bool forSave;  // true if the prompt asks about saving the world, false about deleting it
  std::function<void()> onAccept, onRefuse;
};

/// Asks whether a world is to be saved, or deleted.
class SaveWorldCheckState : public PellmorUIState<SaveWorldCheckConnector> {
 public:
  DESCRIBE(SaveWorldCheckState, PellmorUIState<SaveWorldCheckConnector>)

  /// Asks whether to save the loaded world, closes the prompt, and calls `leave` with the answer;
  /// `leave` does the saving. It isn't called if the player goes back. Without a world to return
  /// to, `leave(false)` is called at once.
  static void AskBeforeLeaving(std::function<void(bool save)> leave);

  void StartState(const StartParameterPtr& parameter) override;

 private:
  /// Whether the prompt has a back button. The edition that sells worlds has none: there the player
  /// must answer.
  static bool ShouldShowReturnButton();
};

}  // namespace States
