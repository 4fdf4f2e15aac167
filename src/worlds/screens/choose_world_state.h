#pragma once

#include "framework/states/pellmor_ui_state.h"
#include "worlds/screens/world_select_element.h"
#include "worlds/screens/worlds_screen.h"

namespace States {

class ChooseWorldConnector : public UIConnector {
 public:
  engine::Ref<WorldSelectElement> worldPrefabElement;  // the inactive card that is copied
  engine::Ref<engine::Object> elementsParent;
  engine::Ref<engine::Button> returnButton, deleteButton, renameButton, playButton;
  DESCRIBE(ChooseWorldConnector, UIConnector, worldPrefabElement, elementsParent, returnButton,
           deleteButton, renameButton, playButton)
  REQUIRED(worldPrefabElement, elementsParent, returnButton, deleteButton, renameButton, playButton)
};

/// The screen that lists the player's worlds as cards. The menu opens it, and so does the title
/// once the player has been in a world.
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
  /// Rebuilds the cards. The selected world stays selected if it still exists.
  void CheckList();
  WorldSelectElement& CreateElement(WorldDataPtr world);
  /// Decodes, in parallel, up to `count` thumbnails of world cards that don't show theirs yet.
  void ShowPictures(int count);
  /// Marks the world's card, and offers "Delete" unless it is the current world.
  void OnWorldSelect(const std::string& id);
  void ScrollTo(const WorldSelectElement& card);
  /// Moves the selection by `offset` cards; negative values move it back.
  void SelectNext(int offset);

  /// Whether the player has created fewer worlds than the free limit, so that MaxWorldsState
  /// needn't be shown before he creates another.
  static bool CheckNumberOfFreeWorlds();
  void OnWorldPlay();
  void OnWorldAdd();
  void OnWorldDelete();
  void OnWorldRename();
  void OnReturn();

  std::vector<engine::Ref<WorldSelectElement>> elements_;
  std::map<std::string, std::shared_ptr<engine::Sprite>> pictures_;  // the thumbnails, by world id
  std::string selectedId_;
};

}  // namespace States
