#include "player/progress/progress_manager.h"

REGISTER_COMPONENT(ProgressManager)

void ProgressManager::Init() {}
void ProgressManager::IncreaseExperience(int amount) { experience_ += amount; }
void ProgressManager::IncreaseLevel() { ++level_; }
void ProgressManager::HideLevelUpNotificationImmediately() {}
