/*
 * Keeps settings usable from construction on: they begin as the stored values or, without these,
 * the defaults. StartDownloadFromServer picks a downloader for the mode and runs its routine,
 * which hands its JSON to OnModelDownloaded. That merges the values into currentSettings_, saves
 * them and calls the waiting callback.
 */
#include "framework/config/safe_model.h"

#include "framework/config/model_reading.h"

namespace Common::Model {

using namespace Connection;

// modelDescription_ must stay declared before currentSettings_, which is initialised from it.
SafeModel::SafeModel(std::string app, ModelDescription modelDescription, Mode mode)
    : app_(std::move(app)),
      modelDescription_(std::move(modelDescription)),
      currentSettings_(StoreToSettings::HasSavedModelDataFor(modelDescription_)
                           ? StoreToSettings::Load(modelDescription_)
                           : modelDescription_.GetDefaultSettings()),
      mode_(mode) {}

std::unique_ptr<AbstractModelDownloader> SafeModel::CreateModelDownloader() const {
  using TwoSteps = TwoStepsModelDownloader;
  switch (mode_) {
    case Mode::TWO_STEPS_SETTINGS:
      return std::make_unique<TwoSteps>(app_, TwoSteps::Mode::SETTINGS);
    case Mode::TWO_STEPS_TRANSLATIONS:
      return std::make_unique<TwoSteps>(app_, TwoSteps::Mode::TRANSLATIONS);
    case Mode::ONE_STEP_SETTINGS:
      return std::make_unique<OneStepModelDownloader>(app_);
    case Mode::GET_CONTENT:
      break;
  }
  return std::make_unique<ModelDownloader>(app_);
}

void SafeModel::StartDownloadFromServer(engine::Component& host, std::function<void()> callback) {
  downloader_ = CreateModelDownloader();
  host.StartRoutine(downloader_->DownloadModelRoutine(
      [this](const Utils::JSONValue& json) { OnModelDownloaded(json); }));
  // Stored only now, so JSON that arrives while StartRoutine runs does not call it.
  callbackOnDownloaded_ = std::move(callback);
}

void SafeModel::OnModelDownloaded(const Utils::JSONValue& jsonResult) {
  if (mode_ == Mode::GET_CONTENT) {
    if (auto parsed = JSONToSettings::ParseGetContentModel(jsonResult, modelDescription_))
      currentSettings_.OverrideWithSettingsFrom(*parsed);
  } else if (auto parsed =
                 JSONToSettings::ParseTwoStepsTranslations(jsonResult, modelDescription_)) {
    currentSettings_.ClearAll();  // drops stored values that the files no longer contain
    // The defaults go in first, so that the parsed values overwrite them.
    currentSettings_.AppendSettingsFrom(modelDescription_.GetDefaultSettings());
    currentSettings_.AppendSettingsFrom(*parsed);
  }
  StoreToSettings::Save(modelDescription_, currentSettings_);
  // Empties the member before the call, so that a second result doesn't run the callback again.
  if (auto callback = std::exchange(callbackOnDownloaded_, nullptr)) callback();
}

}  // namespace Common::Model
