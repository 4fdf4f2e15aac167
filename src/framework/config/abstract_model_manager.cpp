/*
 * Builds the configuration at startup. Init makes the registered modules, gathers their settings
 * into one description and gives it to a SafeModel, whose settings the modules then use. The end
 * of the download or of a fixed wait, whichever comes first, leads to ModelDownloaded, which tells
 * the modules.
 */
#include "framework/config/abstract_model_manager.h"

#include "framework/managers/connection_info_manager.h"

namespace Common::Managers {

void AbstractModelManager::Init() {
  for (const auto& [name, make] : ModelModuleKind::All()) modules_.push_back(make());

  Model::ModelDescription description(modelVersion());
  // The description has to be complete before it is moved into the SafeModel below.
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

ModelModule& AbstractModelManager::FindModule(const std::type_info& type) const {
  // The exact type has to match, so a module isn't found by its base class. GetModule's
  // static_cast relies on this.
  for (const auto& module : modules_)
    if (typeid(*module) == type) return *module;
  throw std::runtime_error("There is no configuration module " + engine::DottedName(type));
}

void AbstractModelManager::ModelDownloaded() {
  // This is set first, so modelDownloaded() is already true when a module asks during its
  // OnModelDownloaded.
  modelDownloaded_ = true;
  for (const auto& module : modules_)
    engine::Guarded([&] { module->OnModelDownloaded(); }, "A configuration module");
}

engine::Routine AbstractModelManager::AssumeModelDownloaded(float after) {
  co_await engine::RealSeconds(after);
  if (!modelDownloaded_) ModelDownloaded();
}

}  // namespace Common::Managers
