/*
 * Holds the registry of module classes, which registrations fill during static initialisation.
 */
#include "framework/config/model_module.h"

#include <algorithm>

namespace Common::Managers {

namespace {
// The list is built on first use, so a registration in another source file can't run before it
// exists.
std::vector<ModelModuleKind>& Kinds() {
  static std::vector<ModelModuleKind> kinds;
  return kinds;
}
}  // namespace

const std::vector<ModelModuleKind>& ModelModuleKind::All() { return Kinds(); }

bool ModelModuleKind::Add(ModelModuleKind kind) {
  // Inserting in name order makes the result independent of the order in which source files are
  // initialised.
  auto position = std::ranges::upper_bound(Kinds(), kind.name, {}, &ModelModuleKind::name);
  Kinds().insert(position, std::move(kind));
  return true;
}

ModelModule::ModelModule() = default;
ModelModule::~ModelModule() = default;

}  // namespace Common::Managers
