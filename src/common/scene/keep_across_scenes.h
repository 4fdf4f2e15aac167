#pragma once

#include "engine/core/object.h"

namespace Common::Utils {

/// Keeps its object, with the whole tree it stands in, when the scene it came with is unloaded.
class KeepAcrossScenesBehaviour : public engine::Component {
 public:
  DESCRIBE(KeepAcrossScenesBehaviour, engine::Component)
  void OnCreated() override;
};

}  // namespace Common::Utils
