#pragma once

#include "framework/config/model_module.h"
#include "framework/config/safe_model.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Owns the modules of the configuration and reads their values.
class AbstractModelManager : public Manager {
 public:
  /// The real seconds after startup at which the configuration counts as final, even if no download
  /// of it has finished.
  static constexpr float ASSUME_MODEL_DOWNLOADED_AFTER = 14;

  Model::SafeModel::Mode modelMode = Model::SafeModel::Mode::TWO_STEPS_SETTINGS;
  DESCRIBE(AbstractModelManager, Manager)

  ModelModuleContext modulesContext;
  /// True once the configuration is final (downloaded, or no longer waited for) and its modules
  /// have been told so.
  bool modelDownloaded() const { return modelDownloaded_; }
  const std::vector<std::unique_ptr<ModelModule>>& modules() const { return modules_; }
  /// Lists the settings for the log, one per line. It keeps the lines that contain no `forbidden`
  /// word, and one of the `allowed` words if any are given.
  std::string ToString(const std::vector<std::string>& forbidden = {},
                       const std::vector<std::string>& allowed = {}) const {
    return safeModel_ ? safeModel_->settings().ToString(forbidden, allowed) : "";
  }

  template <class Module>
  Module& GetModule() const {
    return static_cast<Module&>(FindModule(typeid(Module)));
  }

  void Init() override;

 protected:
  /// The version of the settings; values that were stored under another version aren't loaded. It
  /// needn't be raised for a changed default or file, as every start replaces the stored values.
  virtual int modelVersion() const = 0;

 private:
  ModelModule& FindModule(const std::type_info& type) const;
  void ModelDownloaded();
  engine::Routine AssumeModelDownloaded(float after);

  std::vector<std::unique_ptr<ModelModule>> modules_;
  std::unique_ptr<Model::SafeModel> safeModel_;
  bool modelDownloaded_ = false;
};

}  // namespace Common::Managers
