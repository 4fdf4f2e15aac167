#pragma once

#include <map>
#include <optional>

#include "player/dressup/dressup_skin_list.h"
#include "player/looks/player_graphic.h"

/// Attaches accessories to a body, in editions that have them. The player wears the stored choice;
/// other people get a random hairstyle.
class DressupClothesPlacement : public engine::Component {
 public:
  using Placement = DressupSkin::Placement;
  struct Spot {
    Placement placement = Placement::Hat;
    /// Attachment points; each gets a copy of the accessory.
    std::vector<engine::Ref<engine::Object>> transforms;
    DESCRIBE(Spot, void, placement, transforms)
  };
  std::vector<Spot> prefabPlacements;
  DESCRIBE(DressupClothesPlacement, engine::Component, prefabPlacements)
  OPERATIONS(DressupClothesPlacement, NextHair)

  /// Picks a non-player's hairstyle: 0 is the first in the list, 1 the last. The hairstyle is
  /// random unless this is set before the first frame.
  std::optional<float> hairChoice;

  /// Puts an accessory on, replacing the one at its placement. With `bought` the choice is stored.
  void SpawnItem(const DressupSkin& skin, bool bought);
  void TakeItemOff(const DressupSkin& skin);
  /// True while the body has the accessory on, whether it was bought or is only tried on.
  bool Shows(const DressupSkin& skin) const;
  /// Puts on the stored accessories, and removes those that were only tried on.
  void LoadClothesFromPrefs();
  /// Gives the shoes the material of the legs. Call it when the trousers change.
  void UpdateShoesMaterial();

  /// Tries on the next hairstyle without storing it, to check how each one fits a body.
  void NextHair();

  // The id of the accessory that is stored for a placement, or -1 for none.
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
  std::map<Placement, int> shownIds_;  // the ids of the accessories in `instantiatedObjects_`
};
