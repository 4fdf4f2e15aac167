#pragma once

#include "engine/bodies/capsule_mover.h"
#include "player/hover/hover_actions_connector.h"
#include "player/input/universal_analog_input.h"

/// On the player: finds out each frame what is aimed at, lets the hover actions offer their buttons
/// for it, and hands stick and keys to the movement. Idle until the play screen brings its view.
class CameraEventsSender : public engine::Component {
 public:
  static constexpr float RANGE = 5;  // beyond the camera's distance to the player
  DESCRIBE(CameraEventsSender, engine::Component)

  // The play screen says before it brings its view what the player can do
  std::vector<HoverActionType> allowedActions;  // none: everything there is
  bool survival = false;                        // ... in the mode with monsters at night
  void InitializeWithConnector(States::GameplayStateConnector& view,
                               GameUI::AnalogController& stick,
                               GameUI::SimpleRepeatButton& stickButton);

  /// The action of exactly this class; none if the screen has no such one.
  template <class T>
  T* GetHoverAction() const {
    for (const auto& action : hoverActions_)
      if (typeid(*action) == typeid(T)) return static_cast<T*>(action.get());
    return nullptr;
  }
  Gameplay::UniversalAnalogInput* mainInput() const { return analogInput_.get(); }
  const RaycastHitInfo& raycastHitInfo() const { return aim_; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void InitHoverActions();
  /// How far ahead of the camera the player's head begins; 0 when it sees through the eyes.
  float DistanceToBody(engine::vec3 camera, engine::vec3 ahead) const;
  engine::vec3 FacePosition(const engine::CapsuleMover& body) const;
  engine::Collider* FindBeforeEyes(engine::vec3 ahead) const;
  void UpdateHoverActions();
  void UpdateInput();

  engine::Ref<Dunmarl::PlayerMovement> movement_;
  engine::Ref<engine::Object> mainCamera_;
  engine::Ref<States::GameplayStateConnector> gameplay_;
  std::unique_ptr<Gameplay::UniversalAnalogInput> analogInput_;
  std::unique_ptr<HoverActionsConnector> hoverConnector_;
  std::vector<std::unique_ptr<HoverAction>> hoverActions_;
  RaycastHitInfo aim_;
};
