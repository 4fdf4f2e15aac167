// The global event bus. Any feature can raise an event, and any other can listen to it.
//
//   struct Earthquake : GameEvent { float strength; };
//   GameEventsManager::listeners().Add(*this, [this](const GameEvent& event) {
//     if (auto* quake = dynamic_cast<const Earthquake*>(&event)) Shake(quake->strength);
//   });
//   GameEventsManager::Propagate(Earthquake{{}, 3});
#pragma once

#include "engine/core/event.h"

namespace Common::Utils {

struct GameEvent {
  virtual ~GameEvent() = default;
};

namespace GameEventsManager {
engine::Event<const GameEvent&>& listeners();
inline void Propagate(const GameEvent& ev) { listeners()(ev); }
}  // namespace GameEventsManager

}  // namespace Common::Utils
