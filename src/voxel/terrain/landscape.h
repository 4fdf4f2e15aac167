// The kinds of land that a new world can have.
//
//   for (const Landscape::Choice& land : Landscape::All()) AddButton(land.key, land.title);
//   worlds.AddNewUserWorld("Meadow", "islands");
//
// Each is a template in content/terrain/ with a Landscape, a TerrainGenerator and perhaps a
// CityManager. Worlds are stored with its key, and only what players changed is stored of their
// land: once a game with a landscape was published, its numbers never change. A better one is a new
// template, and the old one loses its Landscape, so that it isn't offered any more.
#pragma once

#include <string>
#include <vector>

#include "engine/core/object.h"

namespace Dunmarl {

class Landscape : public engine::Component {
 public:
  std::string title;    // in English; translated as "landscapes.<key>"
  int order = 0;        // in lists
  bool isDrawn = true;  // for worlds whose player chose none
  DESCRIBE(Landscape, engine::Component, title, order, isDrawn)

  struct Choice {
    std::string key;    // the name of its file
    std::string title;  // as the player reads it
  };
  static std::vector<Choice> All();
  /// For a world of that seed; another one than `but`.
  static std::string Draw(int seed, const std::string& but = "");
  /// Puts a landscape in place of the one on the engine's object. That stays if the key is empty,
  /// as for worlds from before there was a choice, or if there is no such landscape.
  static void Put(const std::string& key, engine::Object& engine);
};

}  // namespace Dunmarl
