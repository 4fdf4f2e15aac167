// The kinds of fish, and the rules for catching them. The table is content/fishing/waters.xml:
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

  std::string codeName;  // identifies the fish in the store
  std::string name;      // the fish's display name in English
  std::string look;      // the file name of the fish's model and of its icon
  int rarity = Common;
  /// The kinds of lakes that the fish lives in, each below FishTable::Waters.
  std::vector<int> waters;
  /// The range of a caught fish's weight in grams, before the line's upgrade multiplies it.
  int weightMin = 100, weightMax = 200;
  /// The fish's longest single move while it is reeled in, as a fraction of the on-screen track
  /// that it moves along.
  float leap = 0.3f;
  float jumps = 0;      // the fish's average jumps per minute while it is reeled in; only visual
  float length = 0.6f;  // the size of the fish's model in the player's hand, in units
  engine::vec3 pose{0, -90, 0};  // the caught fish's Euler angles when shown to the camera
  DESCRIBE(Fish, void, codeName, name, look, rarity, waters, weightMin, weightMax, leap, jumps,
           length, pose)
  REQUIRED(codeName, name, look, waters)

  bool IsTrash() const { return rarity <= Trash; }
  /// Returns the fish's name in the player's language.
  std::string Title() const;
  std::shared_ptr<engine::Mesh> Model() const;
  std::shared_ptr<engine::Sprite> Icon() const;
  /// Returns the weakest rod that has a fair chance. With a weaker one the fight is lost quickly.
  FishingRodQuality minimalRodRequirements() const {
    return rarity >= Epic ? FishingRodQuality::Silver : FishingRodQuality::Normal;
  }
};

/// Says which fishing upgrades the player owns.
struct FishingUpgrades {
  bool line = false, floats = false, reel = false, hook = false, baits = false;
};

struct FishTable : engine::DataRecord {
  static constexpr int Waters = 3;  // the number of kinds of lakes
  std::vector<Fish> fish;
  DESCRIBE(FishTable, void, fish)

  static std::shared_ptr<FishTable> Load();
  const Fish* Find(std::string_view codeName) const;

  /// Picks a random fish that lives in this kind of lake, weighted by the chance of its rarity. The
  /// baits upgrade favours rare ones.
  const Fish& GetRandomFish(int water, const FishingUpgrades& upgrades) const;
};

namespace FishingRules {
BarFight::Rules Fight(const Fish& fish, FishingRodQuality rod, const FishingUpgrades& upgrades);
/// Returns a random wait until a fish bites, in seconds.
float WaitingTime(const FishingUpgrades& upgrades);
/// Returns a random weight for a catch of this fish, in grams.
int Weight(const Fish& fish, const FishingUpgrades& upgrades);
inline int Points(const Fish& fish, int weight) { return fish.rarity * weight / 100; }
}  // namespace FishingRules
