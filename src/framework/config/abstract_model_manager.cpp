#include "framework/config/abstract_model_manager.h"

#include "framework/config/modules/common_ad_settings_module.h"
#include "framework/config/modules/policy_popup_module.h"
#include "framework/managers/connection_info_manager.h"

namespace Common::Managers {

void AbstractModelManager::Init() {
  ConstructModelModules();
  Add(commonAdSettings);
  Add(policyPopupSettings);

  Model::ModelDescription description(modelVersion());
  for (const auto& module : modules_) {
    module->FillModelDescription(description);
    module->AssignIAPContext(modulesContext);
  }
  std::string app =
      Contains<ConnectionInfoManager>() ? Get<ConnectionInfoManager>().gameName : std::string();
  safeModel_ = std::make_unique<Model::SafeModel>(app, std::move(description), modelMode);
  safeModel_->StartDownloadFromServer(*this, [this] { ModelDownloaded(); });
  StartRoutine(AssumeModelDownloaded(ASSUME_MODEL_DOWNLOADED_AFTER));
  for (const auto& module : modules_) module->AssignSettings(safeModel_->settings());
}

void AbstractModelManager::ModelDownloaded() {
  modelDownloaded_ = true;
  for (const auto& module : modules_)
    engine::Guarded([&] { module->OnModelDownloaded(); }, "A configuration module");
}

engine::Routine AbstractModelManager::AssumeModelDownloaded(float after) {
  co_await engine::RealSeconds(after);
  if (!modelDownloaded_) ModelDownloaded();
}

}  // namespace Common::Managers
