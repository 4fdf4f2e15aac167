#pragma once

#include "engine/bodies/capsule_mover.h"
#include "player/hover/hover_actions_connector.h"
#include "player/input/universal_analog_input.h"

/// A component of the player. Every frame it casts the aim ray, updates the hover actions, and
/// passes stick and keys to PlayerMovement. It is idle until InitializeWithConnector is called.
class CameraEventsSender : public engine::Component {
 public:
  static constexpr float RANGE = 5;  // the aim ray's reach, in units beyond the player
  DESCRIBE(CameraEventsSender, engine::Component)

  /// The hover actions to create; empty means the default set.
  std::vector<HoverActionType> allowedActions;
  bool survival = false;  // picks the survival variants of the default hover actions
  /// Binds the HUD and its stick, and creates the hover actions. Set `allowedActions` and
  /// `survival` first.
  void InitializeWithConnector(States::GameplayStateConnector& view,
                               GameUI::AnalogController& stick,
                               GameUI::SimpleRepeatButton& stickButton);

  /// The hover action of this class or a derived one, or null if the screen doesn't allow it.
  template <class T>
  T* GetHoverAction() const {
    for (const auto& action : hoverActions_)
      if (auto* found = dynamic_cast<T*>(action.get())) return found;
    return nullptr;
  }
  Gameplay::UniversalAnalogInput* mainInput() const { return analogInput_.get(); }
  const RaycastHitInfo& raycastHitInfo() const { return aim_; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void InitHoverActions();
  /// The distance from the camera to the player's head along the view; 0 in first person.
  float DistanceToBody(engine::vec3 camera, engine::vec3 forward) const;
  engine::vec3 FacePosition(const engine::CapsuleMover& body) const;
  engine::Collider* FindBeforeEyes(engine::vec3 forward) const;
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
