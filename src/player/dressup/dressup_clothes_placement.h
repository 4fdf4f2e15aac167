#pragma once

#include <map>
#include <optional>

#include "player/dressup/dressup_skin_list.h"
#include "player/looks/player_graphic.h"

/// Puts accessories on a body, where the game has them: on the player's what the player chose, on
/// others any hair.
class DressupClothesPlacement : public engine::Component {
 public:
  using Placement = DressupSkin::Placement;
  struct Spot {
    Placement placement = Placement::Hat;
    std::vector<engine::Ref<engine::Object>> transforms;  // it is worn at each of them
    DESCRIBE(Spot, void, placement, transforms)
  };
  std::vector<Spot> prefabPlacements;
  DESCRIBE(DressupClothesPlacement, engine::Component, prefabPlacements)
  OPERATIONS(DressupClothesPlacement, NextHair)

  /// Which hair somebody else has, 0..1; any, if it isn't said before the start.
  std::optional<float> luck;

  /// In place of what is worn there. `bought`: the player keeps it on.
  void SpawnItem(const DressupSkin& skin, bool bought);
  void TakeItemOff(const DressupSkin& skin);
  /// Exactly what the player keeps on; what was only tried on is gone.
  void LoadClothesFromPrefs();
  /// Shoes look like the trousers' own. Call it when those have changed.
  void UpdateShoesMaterial();

  /// Tries on the next hairstyle without storing it, to check how each one fits a body.
  void NextHair();

  // What the player keeps on: the id of an accessory, or -1 for none
  static int GetSkinIndex(Placement placement);
  static bool IsSelected(const DressupSkin& skin) {
    return GetSkinIndex(skin.placement) == skin.id;
  }

  void OnStart() override;

 private:
  void DespawnItem(Placement placement);
  void SpawnRandomHair();

  std::size_t editorHairIndex_ = 0;  // the hairstyle that NextHair shows next
  std::map<Placement, std::vector<engine::Ref<engine::Object>>> instantiatedObjects_;
};
