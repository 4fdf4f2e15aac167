// The sources of the configuration (the "model") and of the translations.
#pragma once

#include <functional>

#include "common/core/json.h"
#include "engine/core/routine.h"

namespace Common::Connection {

/// The JSON object in the text resource of that name. The resource may be a folder of texts, one
/// for each part of the game: then their members are joined. Null if nothing can be read.
rapidjson::Document LoadModelText(std::string_view resource);

/// Returns the settings or translation file that has the key, or "none of the game's files". It is
/// slow, and meant for error messages.
std::string FileWithKey(std::string_view key);

/// Base of the sources of a model: the JSON object with a game's settings or translations.
class AbstractModelDownloader {
 public:
  using OnModelDownloaded = std::function<void(const Utils::JSONValue&)>;

  explicit AbstractModelDownloader(std::string gamename) : gamename(std::move(gamename)) {}
  virtual ~AbstractModelDownloader() = default;

  /// Calls `onModelDownloaded` with the model, if there is one. The downloader must outlive the
  /// routine.
  virtual engine::Routine DownloadModelRoutine(OnModelDownloaded onModelDownloaded) = 0;

  const std::string gamename;
};

/// Reads the settings ("setting") or translations ("cn") from the game's own files; it downloads
/// nothing. Its routine finishes without waiting.
class TwoStepsModelDownloader : public AbstractModelDownloader {
 public:
  enum class Mode { SETTINGS, TRANSLATIONS };

  TwoStepsModelDownloader(std::string gamename, Mode mode)
      : AbstractModelDownloader(std::move(gamename)), mode(mode) {}
  engine::Routine DownloadModelRoutine(OnModelDownloaded onModelDownloaded) override;

  const Mode mode;
};

// OneStepModelDownloader and ModelDownloader would ask a server. The game has none, so they never
// deliver a model.

class OneStepModelDownloader : public AbstractModelDownloader {
 public:
  using AbstractModelDownloader::AbstractModelDownloader;
  engine::Routine DownloadModelRoutine(OnModelDownloaded) override { co_return; }
};

class ModelDownloader : public AbstractModelDownloader {
 public:
  using AbstractModelDownloader::AbstractModelDownloader;
  engine::Routine DownloadModelRoutine(OnModelDownloaded) override { co_return; }
};

}  // namespace Common::Connection
