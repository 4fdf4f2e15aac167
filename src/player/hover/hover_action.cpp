/*
 * Holds the list of registered hover action kinds, sorted by type as each one is added.
 */
#include "player/hover/hover_action.h"

#include <algorithm>

namespace {
std::vector<HoverActionKinds::Kind>& Kinds() {
  // Built on first use, so static registrations in other files can run before this file's own
  // statics are set up.
  static std::vector<HoverActionKinds::Kind> all;
  return all;
}
}  // namespace

const std::vector<HoverActionKinds::Kind>& HoverActionKinds::All() { return Kinds(); }

HoverActionKinds::HoverActionKinds(Kind kind) {
  // Inserts after kinds of equal type, which keeps those in order of registration.
  auto after = std::ranges::upper_bound(Kinds(), kind.type, {}, &Kind::type);
  Kinds().insert(after, std::move(kind));
}
