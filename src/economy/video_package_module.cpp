/*
 * Registers the settings module of the coin shop's video packages.
 */
#include "economy/video_package_module.h"

namespace Common::Managers {
REGISTER_MODULE(VideoPackageModule)
}  // namespace Common::Managers
