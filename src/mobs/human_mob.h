#pragma once

#include "mobs/animal_mob.h"
#include "player/looks/skin_list.h"

/// People live as animals do, and are dressed at random.
class HumanMob : public AnimalMob {
 public:
  DESCRIBE(HumanMob, AnimalMob)

  /// Puts on the clothes that belong to a number of 0..1.
  virtual void Init(float random) { SetSkin(FindRandomSkin(random)); }
  /// By its place in the catalogue; none for less than 0.
  void SetSkin(int index);
  int skinIndex() const { return std::max(skinIndex_, 0); }
  Skin::Gender currentGender() const;

  /// Nobody walks about undressed.
  void OnStart() override;
  bool IsHuman() const override { return true; }

  /// By how often each gender is to be met. -1 if there are no skins.
  static int FindRandomSkin(float random);

 private:
  int skinIndex_ = -1;
};
