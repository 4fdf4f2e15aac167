// Accessories: things that are worn at certain places of the body, over the clothes.
//
//   const DressupSkin* hat = DressupSkinList::instance->Find(26);
//   placement.SpawnItem(*hat, true);
#pragma once

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "framework/managers/manager.h"

struct DressupSkin {
  enum class Placement { Hat, Hair, Earrings, Necklace, Bracelets, Shoes, Bag };

  int category = 0;  // the tab of the dress-up screen that lists it
  std::shared_ptr<engine::Mesh> model;
  Placement placement = Placement::Hat;
  int id = 0;  // goes on where the skins' ids end
  DESCRIBE(DressupSkin, void, category, model, placement)
  REQUIRED(model)
};
DESCRIBE_ENUM_IN(DressupSkin, Placement, Hat, Hair, Earrings, Necklace, Bracelets, Shoes, Bag)

/// The accessories of the game, and the bare heads that they need. Where the game has none, hair
/// and hats belong to the skins.
class DressupSkinList : public Common::Managers::Manager {
 public:
  std::vector<DressupSkin> possibleSkins;
  std::vector<std::shared_ptr<engine::Texture>> heads;
  DESCRIBE(DressupSkinList, Manager, possibleSkins, heads)
  REQUIRED(possibleSkins, heads)

  static inline engine::Ref<DressupSkinList> instance;

  /// None if there is no accessory with this id.
  const DressupSkin* Find(int id) const;
  std::vector<const DressupSkin*> At(DressupSkin::Placement placement) const;
  /// Each hairstyle comes with a face. Behind the last one they begin anew.
  int HeadOf(const DressupSkin& hair) const;
  std::shared_ptr<engine::Material> GetHeadMaterial(int index) const;

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;

 private:
  std::vector<std::shared_ptr<engine::Material>> headsMaterials_;
};
