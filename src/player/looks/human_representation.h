#pragma once

#include <functional>

#include "player/looks/player_graphic.h"

/// Lends the body of a person to a screen, and brings it back as it was: when UIModeOff is called,
/// or at the latest when this ends. The body moves there even while the game's time stands still.
///
///   HumanRepresentation figure(Player::Figure());
///   figure.UIModeOn([&](engine::Object& holder) { preview->Show(holder); });
class HumanRepresentation {
 public:
  using Place = std::function<void(engine::Object& holder)>;

  /// With none it shows nothing.
  explicit HumanRepresentation(PlayerGraphic* graphic) : graphic_(graphic) {}
  ~HumanRepresentation() { UIModeOff(); }
  HumanRepresentation(const HumanRepresentation&) = delete;

  /// `place` gets the object that holds the body with its middle, and puts it where it is seen.
  void UIModeOn(const Place& place);
  void UIModeOff();

  void Show(bool shown = true);
  void Hide() { Show(false); }
  void ShowHead(bool shown = true);
  void HideHead() { ShowHead(false); }

  PlayerGraphic* graphic() const { return graphic_; }

 private:
  engine::Object* Body() const;

  engine::Ref<PlayerGraphic> graphic_;
  engine::Ref<engine::Object> holder_, home_;
  // Of the body at home
  engine::vec3 position_{0}, scale_{1};
  engine::quat rotation_ = engine::NoTurn;
};
