// Achievements. A feature lists its own in a file of content/achievements/ and reports them; the
// player gets a notification and finds them in a list.
//
//   <achievements> <achievements id="catchedRareFish" name="A rare guest" text="Catch a rare fish"
//                                icon="widgets/icons/fish"/> </achievements>
//   AchievementReporter::Report("catchedRareFish", 100);      // framework/managers/achievements.h
#pragma once

#include <string>
#include <vector>

#include "engine/core/resources.h"
#include "engine/graphics/sprite.h"

struct Achievement {
  /// `name` and `text` are in English; Title() and Description() return their translations.
  std::string id, name, text;
  std::shared_ptr<engine::Sprite> icon;
  DESCRIBE(Achievement, void, id, name, text, icon)
  REQUIRED(id, name, text, icon)

  std::string Title() const;
  std::string Description() const;
  bool IsReached() const;

  /// The achievements of all features, in the order of their files.
  static std::vector<Achievement> All();
};
