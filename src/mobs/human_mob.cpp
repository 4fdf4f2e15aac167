#include "mobs/human_mob.h"

#include "player/looks/player_graphic.h"

REGISTER_COMPONENT(HumanMob)

int HumanMob::FindRandomSkin(float random) {
  const SkinList* skins = SkinList::instance();
  if (!skins) return -1;
  const int last = int(skins->possibleSkins.size()) - 1;
  float left = skins->sumOfWeights() * random;
  int index = -1;
  while (left >= 0 && index < last) {
    const auto& weights = skins->genderProbabilities();
    const auto weight = weights.find(skins->possibleSkins[++index].gender);
    left -= weight == weights.end() ? 0 : weight->second;
  }
  return index;
}

void HumanMob::SetSkin(int index) {
  auto* figure = Owner().GetInChildren<PlayerGraphic>();
  if (!figure || index < 0) return;
  figure->SetWholeBody(index);
  skinIndex_ = index;
}

void HumanMob::OnStart() {
  AnimalMob::OnStart();
  if (skinIndex_ < 0) Init(engine::Random::Value());
}

Skin::Gender HumanMob::currentGender() const {
  const SkinList* skins = SkinList::instance();
  const bool isKnown = skins && skinIndex() < std::ssize(skins->possibleSkins);
  return isKnown ? skins->possibleSkins[skinIndex()].gender : Skin::Gender::MALE;
}
