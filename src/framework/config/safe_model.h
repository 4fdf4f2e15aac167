#pragma once

#include "engine/core/object.h"
#include "framework/config/model_description.h"
#include "framework/config/model_downloaders.h"

namespace Common::Model {

/// Settings that always have values: those of the game's files, or else the declared defaults.
/// Until the files are read, or if they can't be, the values that were stored last apply.
class SafeModel {
 public:
  enum class Mode { GET_CONTENT, TWO_STEPS_SETTINGS, TWO_STEPS_TRANSLATIONS, ONE_STEP_SETTINGS };

  SafeModel(std::string app, ModelDescription modelDescription, Mode mode);
  SafeModel(const SafeModel&) = delete;

  /// The present settings. The reference stays valid while this object lives.
  Settings& settings() { return currentSettings_; }

  /// Starts loading the settings, in a routine of `host`. The game's own files are read and stored
  /// before this returns; `callback` is called for settings that arrive later.
  void StartDownloadFromServer(engine::Component& host, std::function<void()> callback);
  /// Applies the values of a JSON object to the settings, and stores them. In the mode GET_CONTENT
  /// only existing keys change; in the other modes, keys that the JSON lacks go back to their
  /// defaults.
  void OnModelDownloaded(const Utils::JSONValue& jsonResult);

 private:
  std::unique_ptr<Connection::AbstractModelDownloader> CreateModelDownloader() const;

  std::string app_;
  ModelDescription modelDescription_;
  Settings currentSettings_;
  Mode mode_;
  std::unique_ptr<Connection::AbstractModelDownloader> downloader_;
  std::function<void()> callbackOnDownloaded_;
};

}  // namespace Common::Model
