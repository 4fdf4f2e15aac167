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
  std::string title;    // in English; translated as "landscapes.<key>"
  int order = 0;        // the sort key in lists
  bool isDrawn = true;  // whether Draw may pick it
  DESCRIBE(Landscape, engine::Component, title, order, isDrawn)

  struct Choice {
    std::string key;    // the name of its file
    std::string title;  // translated
  };
  static std::vector<Choice> All();
  /// Picks a landscape's key at random from the seed, but never the key `but`.
  static std::string Draw(int seed, const std::string& but = "");
  /// Replaces the generator on the Engine's object by the landscape's. The scene's own generator
  /// stays if the key is empty or unknown.
  static void Put(const std::string& key, engine::Object& engine);
};

}  // namespace Dunmarl
