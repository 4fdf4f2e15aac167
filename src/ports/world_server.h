#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/core/port.h"
#include "engine/core/resources.h"

/// Where the shop gets worlds from that don't come with the game. A phone's or a publisher's side
/// derives from it.
struct WorldServer : Common::Port<WorldServer> {
  virtual ~WorldServer() = default;

  struct Request {
    std::function<void(float)> progress;  // 0..1, as often as there is news
    /// Once, now or later: the world's package (worlds/storage/world_package.h), or none if it
    /// can't be had.
    std::function<void(std::optional<std::string> package)> done;
  };
  /// Without a server there are only the packages that lie in content/.
  virtual void Fetch(const std::string& location, const Request& request) {
    request.done(engine::LoadText(location));
  }
};
