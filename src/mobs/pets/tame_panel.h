#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "mobs/pets/pettable.h"
#include "screens/play/hud_element.h"
#include "screens/widgets/keyboard_key_fake_input.h"

/// Hovers over the animal that the player aims at: how much it trusts him, and what he can do.
class TamePanelController : public States::HudElement {
 public:
  engine::Ref<engine::Button> tameButton, moveModeButton;
  engine::Ref<engine::Image> tameProgress, heart, followStayImage;
  engine::Ref<engine::Text> tameKey, personName;
  std::shared_ptr<engine::Sprite> loveHeart, hateHeart, followSprite, staySprite;
  DESCRIBE(TamePanelController, HudElement, tameButton, moveModeButton, tameProgress, heart,
           followStayImage, tameKey, personName, loveHeart, hateHeart, followSprite, staySprite)
  REQUIRED(tameButton, moveModeButton, tameProgress, heart, followStayImage, tameKey, personName)

  /// None: nobody. `key` is the one to stroke it with.
  void ShowOver(const Pettable* pet, engine::Key key = engine::Key::E);

  /// Whether the panel shows its stroke button for this pet.
  static bool CanStroke(const Pettable& pet) { return !pet.isSpecialPet(); }

  bool Wanted() const override { return pet_ != nullptr; }
  void OnGui() override;

 private:
  engine::Ref<const Pettable> pet_;
};
