// What people wear: skins, textures of 64 x 64 pixels that hold a whole person's look. Each can be
// worn on the head, the body or the legs alone.
//
//   SkinList& skins = *SkinList::instance();
//   renderer.materials[0] = skins.GetClothes(7);
//   image.sprite = skins.getSprite(BodyPart::Head, 7);
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/core/ordered_map.h"
#include "engine/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/sprite.h"
#include "player/looks/body_part.h"

struct Skin {
  enum class Gender { MALE, FEMALE, TRANS };

  int id = 0;  // its place in the catalogue
  std::shared_ptr<engine::Texture> texture;
  Gender gender = Gender::MALE;
  DESCRIBE(Skin, void, id, texture, gender)
  REQUIRED(texture)
};
DESCRIBE_ENUM_IN(Skin, Gender, MALE, FEMALE, TRANS)

/// A catalogue of skins, with their icons and materials.
class SkinList : public engine::Component {
 public:
  std::vector<Skin> possibleSkins;
  DESCRIBE(SkinList, engine::Component, possibleSkins)

  /// The one that people are dressed from: the catalogue made last. None outside of the game.
  static SkinList* instance();
  /// The player's own, if there is one.
  static inline engine::Ref<SkinList> customPlayerSkinList;
  /// What the player chooses from: that one, else the one for everybody.
  static SkinList* ForPlayer() {
    return customPlayerSkinList ? customPlayerSkinList.Get() : instance();
  }

  /// Numbers the skins and makes their icons, once all are there.
  void Init();
  void AddPossibleSkin(const Skin& skin);
  void AddPossibleSkin(const SkinList& others);

  struct SpriteP {
    std::shared_ptr<engine::Sprite> sprite;
    Skin skin;
  };
  /// By the path of the skin's texture, in the order of the catalogue.
  using Sprites = Common::Utils::OrderedMap<std::string, SpriteP>;
  const Sprites& shopSprites(BodyPart part);
  std::shared_ptr<engine::Sprite> getSprite(BodyPart part, int index);
  /// All icons of the skins that the next video opens.
  std::vector<std::shared_ptr<engine::Sprite>> GetNextToUnlockSprites();

  /// The material of a skin, the same for all who wear it. Beyond the last one it begins anew.
  std::shared_ptr<engine::Material> GetClothes(int index);
  static std::shared_ptr<engine::Material> MaterialOf(const std::shared_ptr<engine::Texture>& skin);

  /// How often a skin is taken where people are made at random, by its gender.
  void SetGenderProbabilities(std::map<Skin::Gender, float> probabilities);
  const std::map<Skin::Gender, float>& genderProbabilities() const { return genderProbabilities_; }
  float sumOfWeights() const { return sumOfWeights_; }  // of all skins

  void OnCreated() override { latest = this; }

 private:
  void CreateSprites();
  void CreateSprite(const Skin& skin);

  static inline engine::Ref<SkinList> latest;
  std::array<Sprites, 3> clothesSprites_;  // by BodyPart
  std::map<int, std::shared_ptr<engine::Material>> clothesMaterials_;
  std::map<Skin::Gender, float> genderProbabilities_;
  float sumOfWeights_ = 0;
};
