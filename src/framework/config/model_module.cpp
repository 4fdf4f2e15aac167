#include "framework/config/model_module.h"

namespace Common::Managers {

ModelModule::ModelModule() = default;
ModelModule::~ModelModule() = default;

}  // namespace Common::Managers
