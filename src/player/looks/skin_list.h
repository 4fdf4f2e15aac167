// Skins are 64 x 64 textures that hold a whole person's look. Head, body and legs can each wear a
// different one.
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

  int id = 0;  // the skin's index in its SkinList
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

  /// The catalogue that people are dressed from, which is the one created last; null if there is
  /// none.
  static SkinList* instance();
  /// A separate catalogue for the player; null if the player uses the common one.
  static inline engine::Ref<SkinList> customPlayerSkinList;
  /// The catalogue that the player chooses from: the separate one, or else the common one.
  static SkinList* ForPlayer() {
    return customPlayerSkinList ? customPlayerSkinList.Get() : instance();
  }

  /// Numbers the skins and creates their icons. Call it after all skins are added.
  void Init();
  void AddPossibleSkin(const Skin& skin);
  void AddPossibleSkin(const SkinList& others);

  struct SpriteP {
    std::shared_ptr<engine::Sprite> sprite;
    Skin skin;
  };
  /// Icons by the path of the skin's texture, in catalogue order.
  using Sprites = Common::Utils::OrderedMap<std::string, SpriteP>;
  const Sprites& shopSprites(BodyPart part);
  std::shared_ptr<engine::Sprite> getSprite(BodyPart part, int index);
  /// The icons of all skins that the next video unlocks.
  std::vector<std::shared_ptr<engine::Sprite>> GetNextToUnlockSprites();

  /// The alpha of the pixels that show bare skin; all others have 0 or 255.
  static constexpr std::uint8_t BareSkinAlpha = 254;

  /// A skin's material, shared by all who wear it. The index wraps around; an empty catalogue gives
  /// null.
  std::shared_ptr<engine::Material> GetClothes(int index);
  /// The same for somebody whose head shows the skin `head`: bare arms and legs take its colour.
  std::shared_ptr<engine::Material> GetClothes(int index,
                                               const std::shared_ptr<engine::Texture>& head);
  static std::shared_ptr<engine::Material> MaterialOf(const std::shared_ptr<engine::Texture>& skin);

  /// Sets the weight of each gender for picking random skins.
  void SetGenderProbabilities(std::map<Skin::Gender, float> probabilities);
  const std::map<Skin::Gender, float>& genderProbabilities() const { return genderProbabilities_; }
  float sumOfWeights() const { return sumOfWeights_; }  // the sum of all skins' gender weights

  void OnCreated() override { latest = this; }

 private:
  void CreateSprites();
  void CreateSprite(const Skin& skin);

  static inline engine::Ref<SkinList> latest;
  std::array<Sprites, 3> clothesSprites_;  // the skins' icons, indexed by BodyPart
  std::map<int, std::shared_ptr<engine::Material>> clothesMaterials_;
  /// The materials of clothes below another skin's head, by the textures of both.
  std::map<std::pair<std::shared_ptr<engine::Texture>, std::shared_ptr<engine::Texture>>,
           std::shared_ptr<engine::Material>>
      matchedMaterials_;
  std::map<Skin::Gender, float> genderProbabilities_;
  float sumOfWeights_ = 0;
};
