#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

/// The button for one of the landscapes that a new world can have.
class LandscapeElement : public engine::Component {
 public:
  engine::Ref<engine::Image> frame, picture;
  engine::Ref<engine::Text> title;
  engine::Ref<engine::Button> button;
  DESCRIBE(LandscapeElement, engine::Component, frame, picture, title, button)
  REQUIRED(frame, picture, title, button)

  std::string key;
};

class WorldNameSelect : public UIConnector {
 public:
  engine::Ref<engine::InputField> inputText;
  engine::Ref<engine::Button> returnButton, createButton;
  engine::Ref<engine::Text> buttonLabel;
  engine::Ref<engine::Object> landscapes;          // the parent of the landscapes' buttons
  engine::Ref<LandscapeElement> landscapeElement;  // an inactive button, copied for each landscape
  DESCRIBE(WorldNameSelect, UIConnector, inputText, returnButton, createButton, buttonLabel,
           landscapes, landscapeElement)
  REQUIRED(inputText, returnButton, createButton, buttonLabel, landscapes, landscapeElement)
};

/// The start parameter of WorldNameSelectState: whether it creates a world or renames one.
struct WorldSelectType : StartParameter {
  std::string currentWorldId;     // the world to rename; empty to create one
  bool saveRunningWorld = false;  // saves the loaded world before the new one is entered
  bool returnable = true;
  std::function<void(const std::string& name)> onCreated;
};

/// Asks for a world's name. For a new world it also asks for the landscape, and then enters the
/// world.
class WorldNameSelectState : public PellmorUIState<WorldNameSelect> {
 public:
  DESCRIBE(WorldNameSelectState, PellmorUIState<WorldNameSelect>)

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  /// Focuses the name field. The proposed name is selected, so that typing replaces it.
  void BeginTyping();
  void OfferLandscapes();
  void SelectLandscape(const std::string& landscape);
  /// Returns the typed name without leading and trailing blanks.
  std::string Name() const;
  void OnAccept();
  void OnRename(const std::string& name);
  void OnCreate(const std::string& name);

  std::shared_ptr<WorldSelectType> type_;
  std::string landscape_;
  std::string proposedName_;  // the name proposed for a new world
};

}  // namespace States
