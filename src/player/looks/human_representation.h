#pragma once

#include <functional>

#include "player/looks/player_graphic.h"

/// Lends a person's model to a screen's preview, and puts it back on UIModeOff or on destruction.
/// The model keeps animating while the game is paused.
///
///   HumanRepresentation figure(Player::Figure());
///   figure.UIModeOn([&](engine::Object& holder) { preview->Show(holder); });
class HumanRepresentation {
 public:
  using Place = std::function<void(engine::Object& holder)>;

  /// Prepares to borrow the model of `graphic`. With null, nothing is ever shown.
  explicit HumanRepresentation(PlayerGraphic* graphic) : graphic_(graphic) {}
  ~HumanRepresentation() { UIModeOff(); }
  HumanRepresentation(const HumanRepresentation&) = delete;

  /// Borrows the person's model: moves it to the centre of a holder object, and calls `place`,
  /// which must put that holder where it is seen.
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
  // The model's transform before it was borrowed.
  engine::vec3 position_{0}, scale_{1};
  engine::quat rotation_ = engine::NoTurn;
};
