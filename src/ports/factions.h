#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/core/port.h"
#include "engine/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

/// Other colours for the same models: a file of its own.
struct Paint : engine::DataRecord {
  struct Colour {
    engine::Color of, becomes;
    DESCRIBE(Colour, void, of, becomes)
  };
  std::vector<Colour> colours;
  DESCRIBE(Paint, void, colours)
};

/// What the toy soldiers of one side wear.
struct Uniform {
  std::vector<std::shared_ptr<engine::Material>> clothes;  // one of these
  std::shared_ptr<engine::Mesh> helmet;
  std::shared_ptr<Paint> paint;  // of its machines; none: as they are
  DESCRIBE(Uniform, void, clothes, helmet, paint)
};

/// The two sides of an army game. Without one there is nothing to join.
struct Factions : Common::Port<Factions> {
  enum class Side { East, West };
  virtual ~Factions() = default;
  /// The player of this world has joined one.
  virtual bool Joined() { return true; }
  virtual void SetFaction(Side) {}
  /// The folder of the recipes that only his side has; empty for none.
  virtual std::string Recipes() { return {}; }
  /// Of his soldiers, or of those against him. None: they wear what their templates say.
  virtual const Uniform* UniformOf(bool /*enemies*/) { return nullptr; }
  /// Somebody who trusts the player becomes a soldier of his. False where people are only friends.
  virtual bool Recruit(engine::Object& /*person*/) { return false; }
  /// True in games where people who trust the player become soldiers instead of friends.
  virtual bool IsRecruitSoldierEnabled() { return false; }
};
