/*
 * Reads JSON texts from the game's resources and merges them into one document. The download
 * routine picks a resource by its mode, loads it and passes the document to the callback. A
 * separate search goes through the files of both resources to name the one that holds a key.
 */
#include "framework/config/model_downloaders.h"

#include "engine/core/log.h"
#include "engine/core/resources.h"

namespace Common::Connection {

namespace {
constexpr std::string_view Texts = ".json";
constexpr const char *Settings = "setting", *Translations = "cn";

// Adds one file's content to the model. The first readable file is swapped in whole, whatever its
// JSON type; after that both sides must be objects, or the file is logged and skipped.
void Join(rapidjson::Document& model, const std::string& file) {
  std::string text = engine::Resources::ReadFile(file);
  rapidjson::Document part = Utils::JSONHelper::Parse(text);
  if (part.IsNull() || !(model.IsNull() || (model.IsObject() && part.IsObject())))
    return engine::Log::Warning("Couldn't deserialize model! It's ", text, "\nin ", file);
  if (model.IsNull()) return model.Swap(part), void();
  for (auto& member : part.GetObject()) {
    auto& memory = model.GetAllocator();
    // Name and value are copied with the model's allocator, because `part` frees its own memory on
    // return. AddMember doesn't look for an equal name, so a key that is in two files is in the
    // model twice.
    model.AddMember(rapidjson::Value(member.name, memory), rapidjson::Value(member.value, memory),
                    memory);
  }
}
}  // namespace

rapidjson::Document LoadModelText(std::string_view resource) {
  auto parts = engine::Resources::List(resource, Texts);
  if (auto file = engine::Resources::FileOf(resource, Texts); !file.empty())
    parts.push_back({std::string(resource), file});
  if (parts.empty()) engine::Log::Warning("The text \"", resource, "\" is missing");
  rapidjson::Document model;
  for (const auto& part : parts) Join(model, part.file);
  return model;
}

std::string FileWithKey(std::string_view key) {
  for (const char* resource : {Settings, Translations})
    for (const auto& [name, file] : engine::Resources::List(resource, Texts)) {
      auto text = Utils::JSONHelper::Parse(engine::Resources::ReadFile(file));
      if (text.IsObject() && text.HasMember(std::string(key).c_str())) return file;
    }
  return "none of the game's files";
}

engine::Routine TwoStepsModelDownloader::DownloadModelRoutine(OnModelDownloaded onModelDownloaded) {
  rapidjson::Document model = LoadModelText(mode == Mode::SETTINGS ? Settings : Translations);
  // Without a model the callback is never called, so its owner can't count on hearing of a
  // failure.
  if (model.IsNull()) co_return;
  engine::Log::Info("Successfully downloaded and deserialized model!");
  onModelDownloaded(model);
}

}  // namespace Common::Connection
