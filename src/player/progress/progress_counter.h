/*
 * Declares the scene's counter, whose list of rates decides which counted actions also give
 * experience.
 */
#pragma once

#include "common/scene/singletons.h"
#include "player/progress/countables.h"

/// Counts what the player does, and turns it into experience.
class ProgressCounter : public Common::Managers::SceneSingleton<ProgressCounter> {
 public:
  struct CountedItem {
    Countables itemType = Countables::MINIGAMES_PLAYED;
    int expPerIncrement = 0;
    DESCRIBE(CountedItem, void, itemType, expPerIncrement)
  };
  // A kind without an entry is still counted but earns nothing. If a kind is listed twice, Add
  // uses the first entry.
  std::vector<CountedItem> countedItems;
  DESCRIBE(ProgressCounter, engine::Component, countedItems)

  void Increment(Countables item) { Add(item, 1); }
  void Add(Countables item, int count);
  int GetCountFor(Countables item) const;

  void Init() override;
};
