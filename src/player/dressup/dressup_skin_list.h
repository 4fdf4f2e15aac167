// Accessories are models such as hats and bags, worn over the clothes at fixed places of the body.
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
  int id = 0;  // the accessory's id; these follow the skins' ids, so that none is used twice
  DESCRIBE(DressupSkin, void, category, model, placement)
  REQUIRED(model)
};
DESCRIBE_ENUM_IN(DressupSkin, Placement, Hat, Hair, Earrings, Necklace, Bracelets, Shoes, Bag)

/// The catalogue of accessories, and the bald heads that go under the hairstyles. In editions
/// without it, hair and hats are painted on the skins.
class DressupSkinList : public Common::Managers::Manager {
 public:
  std::vector<DressupSkin> possibleSkins;
  std::vector<std::shared_ptr<engine::Texture>> heads;
  DESCRIBE(DressupSkinList, Manager, possibleSkins, heads)
  REQUIRED(possibleSkins, heads)

  static inline engine::Ref<DressupSkinList> instance;

  /// The accessory with this id, or null.
  const DressupSkin* Find(int id) const;
  std::vector<const DressupSkin*> At(DressupSkin::Placement placement) const;
  /// The index in `heads` of the bald head that goes under a hairstyle. With more hairstyles than
  /// heads, the heads repeat.
  int HeadOf(const DressupSkin& hair) const;
  std::shared_ptr<engine::Material> GetHeadMaterial(int index) const;

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;

 private:
  std::vector<std::shared_ptr<engine::Material>> headsMaterials_;
};
