#pragma once

#include "framework/managers/manager.h"

namespace Common::Managers {

/// Holds the name of the game's variant, by which variant-specific resources are looked up.
class ConnectionInfoManager : public Manager {
 public:
  std::string gameName;
  DESCRIBE(ConnectionInfoManager, Manager, gameName)

  void Init() override {}
};

}  // namespace Common::Managers
