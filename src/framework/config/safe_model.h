#pragma once

#include "engine/core/object.h"
#include "framework/config/model_description.h"
#include "framework/config/model_downloaders.h"

namespace Common::Model {

/// Settings that always hold something: the game's own texts, and where they are silent the
/// declared defaults. Until they are read, or if they can't be, what was stored last.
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
  /// Takes over a text's values and stores the settings. In the mode GET_CONTENT, a text changes
  /// keys that the settings have already; in the others, it is all there is besides the defaults.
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
