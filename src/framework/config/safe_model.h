#pragma once

#include "engine/core/object.h"
#include "framework/config/model_description.h"
#include "framework/config/model_downloaders.h"

namespace Common::Model {

/// Settings that always hold something: what was stored last, or the declared defaults, until
/// their text has been read and joined to them.
class SafeModel {
 public:
  enum class Mode { GET_CONTENT, TWO_STEPS_SETTINGS, TWO_STEPS_TRANSLATIONS, ONE_STEP_SETTINGS };

  SafeModel(std::string app, ModelDescription modelDescription, Mode mode);
  SafeModel(const SafeModel&) = delete;

  /// The same object for all its life.
  Settings& settings() { return currentSettings_; }

  /// Begins to read the text; `host` runs the routine. The callback is told of a text that
  /// arrives later. The game's own texts are read, joined and stored when this returns.
  void StartDownloadFromServer(engine::Component& host, std::function<void()> callback);
  /// Joins a text's values to the settings and stores them. In the mode GET_CONTENT, only keys that
  /// the settings have already.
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
