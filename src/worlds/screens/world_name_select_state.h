#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "framework/states/pellmor_ui_state.h"

namespace States {

/// One of the landscapes that a new world can have.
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
  engine::Ref<engine::Object> landscapes;          // where they are offered
  engine::Ref<LandscapeElement> landscapeElement;  // switched off in the view
  DESCRIBE(WorldNameSelect, UIConnector, inputText, returnButton, createButton, buttonLabel,
           landscapes, landscapeElement)
  REQUIRED(inputText, returnButton, createButton, buttonLabel, landscapes, landscapeElement)
};

/// What the name is for.
struct WorldSelectType : StartParameter {
  std::string currentWorldId;     // to be renamed; none: a new world
  bool saveRunningWorld = false;  // before it is left for the new one
  bool returnable = true;
  std::function<void(const std::string& name)> onCreated;
};

/// Asks for the name of a world, and for the landscape of a new one, which is entered then.
class WorldNameSelectState : public PellmorUIState<WorldNameSelect> {
 public:
  DESCRIBE(WorldNameSelectState, PellmorUIState<WorldNameSelect>)

  void StartState(const StartParameterPtr& parameter) override;
  void UpdateState() override;

 private:
  /// Keys write the name without a click, in place of one that was only offered.
  void BeginTyping();
  void OfferLandscapes();
  void Choose(const std::string& landscape);
  /// The name without blanks around it.
  std::string Name() const;
  void OnAccept();
  void OnRename(const std::string& name);
  void OnCreate(const std::string& name);

  std::shared_ptr<WorldSelectType> type_;
  std::string landscape_;
  std::string offered_;  // name of a new world
};

}  // namespace States
