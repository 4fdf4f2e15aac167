#pragma once

#include "common/core/claims.h"
#include "engine/animation/animator.h"
#include "engine/core/object.h"
#include "player/looks/body_part.h"

/// The visible body of a person, with one skin for each body part. The player's clothes are stored.
/// Other code sets the animator's "walking" and "holding"; the remaining parameters follow from how
/// the body moves.
class PlayerGraphic : public engine::Component {
 public:
  bool isNPC = false;  // true if this body belongs to someone other than the player
  engine::Ref<engine::Object> mainBody, head, leftLeg, rightLeg, leftArm, rightArm;
  engine::Ref<engine::Object> tail;  // the tail of a body that has no legs
  engine::Ref<engine::Object> holdingPivot;
  /// The root object of the body's model, which a preview may borrow. It defaults to this object.
  engine::Ref<engine::Object> graphicRepresentation;
  float scaleFactor = 1;  // the scale of the body's model in previews
  DESCRIBE(PlayerGraphic, engine::Component, isNPC, mainBody, head, leftLeg, rightLeg, leftArm,
           rightArm, tail, holdingPivot, graphicRepresentation, scaleFactor)

  engine::Animator* animator() const {
    return graphicRepresentation
               ? graphicRepresentation->GetInChildren<engine::Animator>(engine::Search::All)
               : nullptr;
  }

  /// Dresses a body part with the skin at this index of the catalogue.
  void SetBodyPartMaterial(BodyPart part, int index);
  void SetWholeBodyl(int index);
  int GetCurrentCloth(BodyPart part) const { return current_[static_cast<int>(part)]; }
  /// Sets a part's skin index without changing the material.
  void setCurrentCloth(BodyPart part, int index) { current_[static_cast<int>(part)] = index; }
  void SaveClothesToPlayerPrefs() const;
  void SaveCloth(BodyPart part) const;
  static int SavedCloth(BodyPart part);
  void LoadSavedClothes();
  /// Dresses all parts with their current skins. Hands and bare legs take the colour of the face.
  void setAllClothes();

  /// Claim this to hide the body, as the first-person camera and some vehicles do.
  Common::Claims hidden{[this](bool hidden) { Owner().SetActive(!hidden); }};
  bool hasLegs() const { return leftLeg && rightLeg; }
  void ShowHands(bool shown = true);
  void HideHands() { ShowHands(false); }
  void ShowBodyAndLegs(bool shown = true);
  void HideBodyAndLegs() { ShowBodyAndLegs(false); }

  /// Gives a separate arm model, such as the first-person one, the sleeve of this body.
  void DressArm(engine::Object& arm, bool right = true) const;

  /// Plays one swing of the right arm over the current animation, for digging, placing and hitting.
  void Swing();
  /// Puts an object into the hands and starts the holding pose. UnGrab destroys the object.
  void Grab(engine::Object& object);
  void UnGrab();

  void OnCreated() override;
  void OnFrame() override;

 private:
  int current_[3] = {0, 0, 0};
  engine::vec3 lastPosition_{0};
  float speed_ = 0, inAir_ = 0;  // smoothed speed in units a second; seconds in the air
};
