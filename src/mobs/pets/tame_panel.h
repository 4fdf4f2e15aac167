#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "mobs/pets/pettable.h"
#include "screens/play/hud_element.h"
#include "screens/widgets/keyboard_key_fake_input.h"

/// The panel that floats over the targeted creature. It shows the creature's trust, and the buttons
/// to stroke it and to make it follow or wait.
class TamePanelController : public States::HudElement {
 public:
  engine::Ref<engine::Button> tameButton, moveModeButton;
  engine::Ref<engine::Image> tameProgress, heart, followStayImage;
  engine::Ref<engine::Text> tameKey, personName;
  engine::Ref<engine::Text> followStayText;  // what the pet does after a press: come or wait
  std::shared_ptr<engine::Sprite> loveHeart, hateHeart, followSprite, staySprite;
  DESCRIBE(TamePanelController, HudElement, tameButton, moveModeButton, tameProgress, heart,
           followStayImage, tameKey, personName, followStayText, loveHeart, hateHeart, followSprite,
           staySprite)
  REQUIRED(tameButton, moveModeButton, tameProgress, heart, followStayImage, tameKey, personName,
           followStayText)

  /// Shows the panel over the pet, or hides it for null. `key` is the key for stroking.
  void ShowAndPosition(const Pettable* pet, engine::Key key = engine::Key::E);
  /// Updates the panel's name, trust bar and buttons for `pet`, without moving it. If
  /// `allowButtons` is false, the buttons are hidden.
  void Refresh(const Pettable& pet, bool allowButtons);

  /// Whether the panel shows its stroke button for this pet.
  static bool CanStroke(const Pettable& pet) { return !pet.isSpecialPet(); }

  bool Wanted() const override { return pet_ != nullptr; }
  void OnGui() override;

 private:
  engine::Ref<const Pettable> pet_;
};
