#pragma once

#include "engine/core/object.h"
#include "worlds/storage/world_record.h"

/// On the player: he gets hungry, and who doesn't eat at all gets hurt. Kept with the world.
class Hunger : public engine::Component {
 public:
  static constexpr float maxFeed = 100, DEFAULT_FOOD_VALUE = 15;
  float lossPerSecond = 0.2f;
  DESCRIBE(Hunger, engine::Component, lossPerSecond)

  float feedLevel() const { return stomach_->feed; }
  void Feed(int quantity);
  /// After a death he isn't starving.
  void WakeUp();
  void OnFrame() override;

 private:
  void Set(float feed);
  static void Warn();

  struct Stomach {
    float feed = maxFeed;
    DESCRIBE(Stomach, void, feed)
  };
  WorldRecord<Stomach> stomach_{"nights.stomach"};
  float starves_ = 0;  // seconds since it last hurt
};
