#include "economy/ad_unlock_handler.h"

#include "engine/store/store.h"
#include "framework/config/model_manager.h"

REGISTER_COMPONENT(AdUnlockHandler)

using Gameplay::ModelManager;

namespace {
constexpr auto AdsRemovedKey = "ads.removed";
}

std::vector<const engine::Type*> AdUnlockHandler::GetDependencies() {
  return {&engine::Type::Of<ModelManager>()};
}

void AdUnlockHandler::Init() {
  Get<ModelManager>().modulesContext.isAdsFree = engine::Store::GetInt(AdsRemovedKey) == 1;
}

bool AdUnlockHandler::IsAdsFree() const { return Get<ModelManager>().modulesContext.isAdsFree; }

void AdUnlockHandler::SetNoAds(bool free) {
  Get<ModelManager>().modulesContext.isAdsFree = free;
  engine::Store::Set(AdsRemovedKey, free ? 1 : 0);
}
