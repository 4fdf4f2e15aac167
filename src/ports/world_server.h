#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/core/port.h"
#include "engine/core/resources.h"

/// Downloads the shop's worlds that don't come with the game. The client of a publisher's server
/// derives from it.
struct WorldServer : Common::Port<WorldServer> {
  virtual ~WorldServer() = default;

  struct Request {
    /// Called with the download's progress from 0 to 1, any number of times.
    std::function<void(float)> progress;
    /// Called once, now or later, with the world's package (worlds/storage/world_package.h), or
    /// with nothing if the download failed.
    std::function<void(std::optional<std::string> package)> done;
  };
  /// Downloads the package at `location`. The default reads it from content/ instead.
  virtual void Fetch(const std::string& location, const Request& request) {
    request.done(engine::LoadText(location));
  }
};
