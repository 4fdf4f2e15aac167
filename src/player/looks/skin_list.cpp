/*
 * Keeps a catalogue of skins and makes their icons and materials on demand. Icons are cut from the
 * skin's texture and kept by its path; materials are kept by index, and those recoloured for
 * another head by the pair of textures. A skin's id has to equal its index in possibleSkins,
 * because icons are looked up by id. Init restores this and drops the cached materials, so it
 * belongs after the last change to the list.
 */
#include "player/looks/skin_list.h"

#include "player/looks/clothes_unlock_rules.h"

using engine::Sprite, engine::Texture;

REGISTER_COMPONENT(SkinList)

namespace {

/// Builds an icon from pieces of a skin texture. Rows are counted from the bottom.
class Icon {
 public:
  // Keeps only a reference to the skin, so the texture must outlive the Icon.
  Icon(const Texture& skin, int width, int height)
      : skin_(skin), picture_(std::make_shared<Texture>(width, height)) {}

  void Copy(int fromX, int fromY, int width, int height, int x, int y) {
    for (int row = 0; row < height; ++row)
      for (int column = 0; column < width; ++column)
        picture_->Set(x + column, y + row, skin_.Get(fromX + column, fromY + row));
  }
  void Clear(int x, int y, int width = 1, int height = 1) {
    for (int row = y; row < y + height; ++row)
      for (int column = x; column < x + width; ++column) picture_->Set(column, row, {0, 0, 0, 0});
  }
  std::shared_ptr<Sprite> MakeSprite() {
    picture_->edge = Texture::Edge::Clamp;
    return std::make_shared<Sprite>(picture_, engine::vec4(0), engine::vec2(0));
  }

 private:
  const Texture& skin_;
  std::shared_ptr<Texture> picture_;
};

std::shared_ptr<Sprite> BodyIcon(const Texture& skin) {
  Icon icon(skin, 16, 12);
  icon.Copy(20, 32, 8, 12, 4, 0);           // chest
  icon.Copy(44, 32, 4, 12, 0, 0);           // right arm
  icon.Copy(36, 0, 4, 12, 12, 0);           // left arm
  icon.Clear(0, 11, 2), icon.Clear(0, 10);  // round shoulders
  icon.Clear(14, 11, 2), icon.Clear(15, 10);
  // Column 3 is the inner edge of one arm and column 12 that of the other; clearing their lower
  // six rows leaves a gap beside the chest.
  icon.Clear(3, 0, 1, 6), icon.Clear(12, 0, 1, 6);  // under the arms
  icon.Clear(6, 11, 4);                             // neck
  return icon.MakeSprite();
}

std::shared_ptr<Sprite> LegsIcon(const Texture& skin) {
  constexpr int SkirtX = 51, SkirtSize = 5;  // the front of the skirt in the skin
  // The top left pixel of the skirt area decides: if it is transparent, the skin has no skirt.
  const bool skirt = skin.Get(SkirtX, SkirtSize - 1).a > 0;
  const int x = skirt ? 1 : 0;  // a skirt is a pixel wider than the legs on each side
  Icon icon(skin, 8 + 2 * x, 13);
  icon.Copy(4, 32, 4, 12, x, 0);
  icon.Copy(20, 0, 4, 12, x + 4, 0);
  icon.Copy(20, 32, 8, 1, x, 12);  // belt
  icon.Clear(x + 3, 0, 2, 10);     // between the legs
  // Each of the 5 skirt columns is drawn twice, so columns 51 to 55 of the skin fill all 10
  // columns of the icon, in rows 7 to 11 below the belt. This comes last so that the skirt covers
  // the legs and the gap between them.
  for (int column = 0; skirt && column < 2 * SkirtSize; ++column)
    icon.Copy(SkirtX + column / 2, 0, 1, SkirtSize, column, 12 - SkirtSize);
  return icon.MakeSprite();
}

/// Returns the average colour of the texture's bare skin, or black if it has none.
engine::vec3 BareSkinColor(const Texture& skin) {
  engine::vec3 sum(0);
  int count = 0;
  for (const engine::Pixel& pixel : skin.Pixels())
    if (pixel.a == SkinList::BareSkinAlpha) sum += engine::vec3(pixel.r, pixel.g, pixel.b), ++count;
  // If no pixel matched, the sum is zero, and dividing by 1 instead of 0 gives the black that
  // GetClothes tests for.
  return sum / float(std::max(count, 1));
}
}  // namespace

SkinList* SkinList::instance() {
  // Searches the scene only while no catalogue is known, and keeps the result for later calls.
  if (!latest) latest = engine::FindFirst<SkinList>();
  return latest;
}

void SkinList::Init() {
  for (std::size_t i = 0; i < possibleSkins.size(); ++i) possibleSkins[i].id = static_cast<int>(i);
  clothesMaterials_.clear();
  matchedMaterials_.clear();
  CreateSprites();
}

void SkinList::AddPossibleSkin(const Skin& skin) {
  // The new id is the next index in this list; the id in `skin` may count in another list and is
  // ignored.
  possibleSkins.push_back({static_cast<int>(possibleSkins.size()), skin.texture, skin.gender});
}
void SkinList::AddPossibleSkin(const SkinList& others) {
  // Loops over a copy, because adding skins would invalidate the loop if `others` were this same
  // list.
  for (const Skin& skin : std::vector(others.possibleSkins)) AddPossibleSkin(skin);
}

void SkinList::CreateSprites() {
  for (auto& sprites : clothesSprites_) sprites.clear();
  for (const Skin& skin : possibleSkins) CreateSprite(skin);
}

void SkinList::CreateSprite(const Skin& skin) {
  auto face = std::make_shared<Sprite>(skin.texture, engine::vec4(8, 48, 8, 8), engine::vec2(0));
  std::shared_ptr<Sprite> icons[] = {face, BodyIcon(*skin.texture), LegsIcon(*skin.texture)};
  for (BodyPart part : BodyParts) {
    int i = static_cast<int>(part);
    clothesSprites_[i].insert_or_assign(skin.texture->path, SpriteP{icons[i], skin});
  }
}

const SkinList::Sprites& SkinList::shopSprites(BodyPart part) {
  // The head icons stand for all parts, since CreateSprite fills them together. The sizes agree
  // only if each skin has its own texture path.
  if (clothesSprites_[0].size() != possibleSkins.size()) CreateSprites();
  return clothesSprites_[static_cast<int>(part)];
}

std::shared_ptr<Sprite> SkinList::getSprite(BodyPart part, int index) {
  // An index outside the catalogue throws here, whereas GetClothes wraps it around.
  const Skin& skin = possibleSkins.at(index);
  auto& sprites = clothesSprites_[static_cast<int>(part)];
  if (!sprites.contains(skin.texture->path)) CreateSprite(skin);
  return sprites.at(skin.texture->path).sprite;
}

std::vector<std::shared_ptr<Sprite>> SkinList::GetNextToUnlockSprites() {
  std::vector<std::shared_ptr<Sprite>> next;
  for (const Skin& skin : possibleSkins)
    if (ClothesUnlockRules::AdsNeededForItem(skin.id) == 1)
      for (BodyPart part : BodyParts) next.push_back(getSprite(part, skin.id));
  return next;
}

std::shared_ptr<engine::Material> SkinList::GetClothes(int index) {
  int count = static_cast<int>(possibleSkins.size());
  if (count == 0) return nullptr;
  // The second step handles negative numbers: with 5 skins, 7 becomes 2, and -1 becomes (-1 + 5) %
  // 5 = 4.
  index = (index % count + count) % count;
  auto& material = clothesMaterials_[index];
  if (!material) material = MaterialOf(possibleSkins[index].texture);
  return material;
}

std::shared_ptr<engine::Material> SkinList::GetClothes(int index,
                                                       const std::shared_ptr<Texture>& head) {
  auto plain = GetClothes(index);
  if (!plain || plain->texture == head) return plain;
  // The entry is null on the first request and is filled below, so each pair of textures is
  // handled once.
  auto& material = matchedMaterials_[{plain->texture, head}];
  if (material) return material;
  const engine::vec3 from = BareSkinColor(*plain->texture), to = BareSkinColor(*head);
  // Without bare skin on either side there is no colour to match. Storing the plain material saves
  // averaging the pixels again next time.
  if (from == engine::vec3(0) || to == engine::vec3(0)) return material = plain;
  // The recolouring needs its own copy, because the original texture still belongs to the plain
  // material.
  auto picture = std::make_shared<Texture>(*plain->texture);
  for (engine::Pixel& pixel : picture->Change()) {
    if (pixel.a != BareSkinAlpha) continue;
    // Scales each channel by the ratio of the averages, which keeps the shading: with averages of
    // 200 and 150, a value of 180 becomes 135. The cap keeps bright pixels within a byte.
    const auto matched = glm::min(engine::vec3(pixel.r, pixel.g, pixel.b) * to / from, 255.0f);
    pixel = {std::uint8_t(matched.r), std::uint8_t(matched.g), std::uint8_t(matched.b), pixel.a};
  }
  return material = MaterialOf(picture);
}

std::shared_ptr<engine::Material> SkinList::MaterialOf(const std::shared_ptr<Texture>& skin) {
  auto material = std::make_shared<engine::Material>();
  material->shader = "_Vey/Diffuse";
  material->surface = engine::Surface::CutOut;  // clothes may have transparent holes
  material->SetTexture("_MainTex", skin);
  skin->mipmaps = false;  // mipmaps would mix neighbouring areas of the skin
  return material;
}

void SkinList::SetGenderProbabilities(std::map<Skin::Gender, float> probabilities) {
  genderProbabilities_ = std::move(probabilities);
  sumOfWeights_ = 0;
  // Adds a weight for each skin, not for each gender: three male skins of weight 1 and two female
  // ones of weight 0.5 give 4. Skins added later aren't counted until this is called again.
  for (const Skin& skin : possibleSkins) {
    auto weight = genderProbabilities_.find(skin.gender);
    if (weight != genderProbabilities_.end()) sumOfWeights_ += weight->second;
  }
}
