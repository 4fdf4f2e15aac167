#pragma once

#include "common/core/claims.h"
#include "engine/animation/animator.h"
#include "engine/core/object.h"
#include "player/looks/body_part.h"

/// The visible body of a person, dressed with one skin for each part. The player's remembers what
/// it wears. Its animator knows "walking" and "holding"; the rest of the motion follows from how
/// the body moves.
class PlayerGraphic : public engine::Component {
 public:
  bool isNPC = false;  // anybody but the player
  engine::Ref<engine::Object> mainBody, head, leftLeg, rightLeg, leftArm, rightArm;
  engine::Ref<engine::Object> tail;  // in place of legs
  engine::Ref<engine::Object> holdingPivot;
  /// All that is seen; itself if none is given. A screen may borrow it.
  engine::Ref<engine::Object> graphicRepresentation;
  float scaleFactor = 1;  // in previews
  DESCRIBE(PlayerGraphic, engine::Component, isNPC, mainBody, head, leftLeg, rightLeg, leftArm,
           rightArm, tail, holdingPivot, graphicRepresentation, scaleFactor)

  engine::Animator* animator() const {
    return graphicRepresentation
               ? graphicRepresentation->GetInChildren<engine::Animator>(engine::Search::All)
               : nullptr;
  }

  /// Puts a skin on a part, by its place in the catalogue.
  void SetBodyPartMaterial(BodyPart part, int index);
  void SetWholeBodyl(int index);
  int GetCurrentCloth(BodyPart part) const { return current_[static_cast<int>(part)]; }
  /// Remembers it without putting it on.
  void setCurrentCloth(BodyPart part, int index) { current_[static_cast<int>(part)] = index; }
  void SaveClothesToPlayerPrefs() const;
  void SaveCloth(BodyPart part) const;
  static int SavedCloth(BodyPart part);
  void LoadSavedClothes();
  void setAllClothes();

  /// Not seen in the world, as long as a camera that is too near or a vehicle wishes so.
  Common::Claims hidden{[this](bool hidden) { Owner().SetActive(!hidden); }};
  bool hasLegs() const { return leftLeg && rightLeg; }
  void ShowHands(bool shown = true);
  void HideHands() { ShowHands(false); }
  void ShowBodyAndLegs(bool shown = true);
  void HideBodyAndLegs() { ShowBodyAndLegs(false); }

  /// An arm that others show in place of his own is dressed as that.
  void DressArm(engine::Object& arm, bool right = true) const;

  /// Strikes out with the right hand once, whatever the body does: when it digs, places or hits.
  void Swing();
  /// Holds a thing in the hands until UnGrab, which destroys it.
  void Grab(engine::Object& object);
  void UnGrab();

  void OnCreated() override;
  void OnFrame() override;

 private:
  int current_[3] = {0, 0, 0};
  engine::vec3 lastPosition_{0};
  float speed_ = 0, inAir_ = 0;  // units a second; seconds
};
