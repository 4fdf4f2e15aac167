// The kinds of land that a new world can have.
//
//   for (const Landscape::Choice& land : Landscape::All()) AddButton(land.key, land.title);
//   worlds.AddNewUserWorld("Meadow", "islands");
//
// Each landscape is a template in content/terrain/ with a Landscape, a TerrainGenerator and
// optionally a CityManager. A world stores only the landscape's key and the chunks that the player
// changed, so a published landscape's values must never change. To improve one, add a new template
// and remove the Landscape component from the old one, so that it is no longer offered.
#pragma once

#include <string>
#include <vector>

#include "engine/core/object.h"

namespace Dunmarl {

class Landscape : public engine::Component {
 public:
  std::string title;    // the landscape's English name; translated as "landscapes.<key>"
  int order = 0;        // the sort key of this landscape in lists of landscapes
  bool isDrawn = true;  // whether Landscape::Draw may pick this landscape at random
  DESCRIBE(Landscape, engine::Component, title, order, isDrawn)

  struct Choice {
    std::string key;    // the name of the landscape's file in content/terrain/
    std::string title;  // the landscape's name in the player's language
  };
  static std::vector<Choice> All();
  /// Picks a landscape's key at random from the seed, but never the key `but`. Returns an empty
  /// text if there is none to pick.
  static std::string Draw(int seed, const std::string& but = "");
  /// Replaces the TerrainGenerator and the CityManager on the Engine's object by the landscape's.
  /// The scene's own stay if the key is empty or unknown.
  static void Apply(const std::string& key, engine::Object& engine);
};

}  // namespace Dunmarl
