/*
 * Registers the configuration manager as a component of the engine.
 */
#include "framework/config/model_manager.h"

REGISTER_COMPONENT(Common::Managers::ModelManager)
