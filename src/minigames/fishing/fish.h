// What bites, and how it fights. The table stands in content/fishing/waters.xml, with a model and a
// picture for each kind:
//
//   <fish codeName="Perch" name="Perch" look="perch" rarity="2" waters="0" weightMin="150"
//         weightMax="900"/>
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/sprite.h"
#include "minigames/bar_fight.h"

enum class FishingRodQuality { Normal = 1, Silver, Golden };

struct Fish {
  enum Rarity { Trash = 1, Common, Rare, Epic, Legendary };

  std::string codeName;  // what the player caught is stored under it
  std::string name;      // in English
  std::string look;      // of its model, and of its picture
  int rarity = Common;
  std::vector<int> waters;               // the kinds of lakes that it lives in
  int weightMin = 100, weightMax = 200;  // grams
  float leap = 0.3f;                     // how far it darts at once: see BarFight
  float jumps = 0;                       // out of the water, a minute
  float length = 0.6f;                   // in the player's hand, in units
  engine::vec3 pose{0, -90, 0};          // how it is shown to who looks forward
  DESCRIBE(Fish, void, codeName, name, look, rarity, waters, weightMin, weightMax, leap, jumps,
           length, pose)
  REQUIRED(codeName, name, look, waters)

  bool IsTrash() const { return rarity <= Trash; }
  /// In the player's language.
  std::string Title() const;
  std::shared_ptr<engine::Mesh> Model() const;
  std::shared_ptr<engine::Sprite> Icon() const;
  /// With less it is hard to hold.
  FishingRodQuality minimalRodRequirements() const {
    return rarity >= Epic ? FishingRodQuality::Silver : FishingRodQuality::Normal;
  }
};

/// What makes fishing easier, once the player has made it.
struct FishingUpgrades {
  bool line = false, floats = false, reel = false, hook = false, baits = false;
};

struct FishTable : engine::DataRecord {
  static constexpr int Waters = 3;  // kinds of lakes
  std::vector<Fish> fish;
  DESCRIBE(FishTable, void, fish)

  static std::shared_ptr<FishTable> Load();
  const Fish* Find(std::string_view codeName) const;

  /// What bites in a lake of that kind, by the chances of the settings.
  const Fish& GetRandomFish(int water, const FishingUpgrades& upgrades) const;
};

namespace FishingRules {
BarFight::Rules Fight(const Fish& fish, FishingRodQuality rod, const FishingUpgrades& upgrades);
/// Seconds until something bites.
float WaitingTime(const FishingUpgrades& upgrades);
/// Grams
int Weight(const Fish& fish, const FishingUpgrades& upgrades);
inline int Points(const Fish& fish, int weight) { return fish.rarity * weight / 100; }
}  // namespace FishingRules
