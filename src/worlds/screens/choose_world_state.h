#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "worlds/screens/world_select_element.h"
#include "worlds/screens/worlds_screen.h"

namespace States {

class ChooseWorldConnector : public UIConnector {
 public:
  engine::Ref<WorldSelectElement> worldPrefabElement;  // switched off in the view
  engine::Ref<engine::Object> elementsParent;
  engine::Ref<engine::Button> returnButton, deleteButton, renameButton, playButton;
  DESCRIBE(ChooseWorldConnector, UIConnector, worldPrefabElement, elementsParent, returnButton,
           deleteButton, renameButton, playButton)
  REQUIRED(worldPrefabElement, elementsParent, returnButton, deleteButton, renameButton, playButton)
};

/// All worlds as cards. The title leads here as soon as the player has been in a world; so does the
/// menu.
class ChooseWorldState : public PellmorUIState<ChooseWorldConnector>, public WorldsScreen {
 public:
  DESCRIBE(ChooseWorldState, PellmorUIState<ChooseWorldConnector>)

  bool hasBackgroundOverlay() const override { return false; }

  void OnStart() override;
  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;
  void UnfreezeState() override;
  void FinishState() override;

 private:
  /// Makes the cards anew. The chosen one stays so if it is still there.
  void CheckList();
  WorldSelectElement& CreateElement(WorldDataPtr world);
  /// Reads the next pictures that are missing, side by side.
  void ShowPictures(int count);
  /// Marks the world's card, and offers "Delete" unless it is the current world.
  void OnWorldSelect(const std::string& id);
  void ScrollTo(const WorldSelectElement& card);
  /// The card so many places further on becomes the chosen one.
  void SelectNext(int places);

  /// Whether the player may create another world without the screen "So many worlds".
  static bool CheckNumberOfFreeWorlds();
  void OnWorldPlay();
  void OnWorldAdd();
  void OnWorldDelete();
  void OnWorldRename();
  void OnReturn();

  std::vector<engine::Ref<WorldSelectElement>> elements_;
  std::map<std::string, std::shared_ptr<engine::Sprite>> pictures_;  // by the ids of their worlds
  std::string selectedId_;
};

}  // namespace States
