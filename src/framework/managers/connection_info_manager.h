#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Knows under which name the game's variant is built, in texts that are looked up by it.
class ConnectionInfoManager : public Manager {
 public:
  std::string gameName;
  DESCRIBE(ConnectionInfoManager, Manager, gameName)

  void Init() override {}
};

}  // namespace Common::Managers
