/*
 * Registers ExperienceModule, which declares one experience setting for each Countables value.
 */
#include "player/progress/experience_module.h"

namespace Common::Managers {
REGISTER_MODULE(ExperienceModule)
}  // namespace Common::Managers
