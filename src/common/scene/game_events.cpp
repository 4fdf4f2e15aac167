/*
 * Holds the single listener list of the bus, which the Reset phase empties.
 */
#include "common/scene/game_events.h"

namespace Common::Utils {

engine::Event<const GameEvent&>& GameEventsManager::listeners() {
  // Created at the first call, whichever file makes it.
  static engine::Event<const GameEvent&> event;
  return event;
}

namespace {
const engine::LoopStep reset(engine::Phase::Reset, [] { GameEventsManager::listeners().Clear(); });
}

}  // namespace Common::Utils
