#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

/// A table of colour replacements that repaints models for one faction. Each is a file of its own.
struct Paint : engine::DataRecord {
  struct Colour {
    engine::Color of, becomes;
    DESCRIBE(Colour, void, of, becomes)
  };
  std::vector<Colour> colours;
  DESCRIBE(Paint, void, colours)
};

/// The look of one faction's toy soldiers.
struct Uniform {
  std::vector<std::shared_ptr<engine::Material>> clothes;  // each soldier wears one of these
  std::shared_ptr<engine::Mesh> helmet;
  std::shared_ptr<Paint> paint;  // for the faction's vehicles; null keeps their own colours
  DESCRIBE(Uniform, void, clothes, helmet, paint)
};

/// The two factions of the army edition. In other editions there is none to join.
struct Factions : Common::Port<Factions> {
  enum class Side { East, West };
  virtual ~Factions() = default;
  /// False while the player still has to choose a faction in this world.
  virtual bool Joined() { return true; }
  virtual void SetFaction(Side) {}
  /// Returns the folder of the recipes that only the player's faction has; empty if there is none.
  virtual std::string Recipes() { return {}; }
  /// Returns the uniform of the player's faction, or of the enemy's. With null, soldiers keep the
  /// look of their templates.
  virtual const Uniform* UniformOf(bool /*enemies*/) { return nullptr; }
  /// Turns a person who trusts the player into a soldier of the player's faction, if the army has
  /// room. Returns true in editions that recruit, even without room; false where people only become
  /// friends.
  virtual bool Recruit(engine::Object& /*person*/) { return false; }
  /// True in games where people who trust the player become soldiers instead of friends.
  virtual bool IsRecruitSoldierEnabled() { return false; }
};
