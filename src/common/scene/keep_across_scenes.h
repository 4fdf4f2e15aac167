#pragma once

#include "engine/core/object.h"

namespace Common::Utils {

/// Keeps the whole tree that its object belongs to when the tree's scene is unloaded.
class KeepAcrossScenesBehaviour : public engine::Component {
 public:
  DESCRIBE(KeepAcrossScenesBehaviour, engine::Component)
  void OnCreated() override;
};

}  // namespace Common::Utils
