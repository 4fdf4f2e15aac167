#pragma once

#include <functional>
#include <stdexcept>

#include "common/core/json.h"
#include "common/core/ordered_map.h"
#include "common/scene/singletons.h"
#include "economy/package_data.h"
#include "economy/world_filter.h"

/// There is no product model at all.
struct NoModelException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// The goods of the variant of the game that sells worlds: worlds, their filters and tags, and what
/// blocks and clothes cost. Until the model is read, and in other variants, there are a few
/// built-in ones and one price for all.
class ZantheCraftModelDownloader : public Common::Managers::Singleton<ZantheCraftModelDownloader> {
 public:
  using JSONValue = Common::Utils::JSONValue;
  template <class T>
  using Table = Common::Utils::OrderedMap<std::string, T>;

  static constexpr auto KEY_BACKUP_MODEL = "zanthe_model_json";

  /// Whoever keeps the worlds and their quests takes these parts of the model. What they throw
  /// makes the model unreadable.
  std::function<void(const JSONValue&)> parseWorlds, parseQuests;

  /// Reads the model that is kept in the store, or else the one that came with the game. Throws
  /// NoModelException if there is neither.
  void DownloadModel();
  /// Reads a model and keeps it. Throws, and changes nothing here, if it is damaged.
  void ParseMain(const std::string& text);

  const std::vector<PackageData>& GetIapPackages() const;
  /// "" for a package that doesn't exist.
  std::string GetPriceString(std::string_view iapId) const;
  /// 0 for a package that doesn't exist.
  int FindCurrencySizeOfPackage(std::string_view identifier) const;

  const Table<WorldFilter>& GetFilters() const;
  const WorldFilter* GetFilter(std::string_view id) const;  // none if the model has no such filter
  const Table<WorldTag>& GetTags() const;
  // For a tag that the model doesn't have: "", false and white.
  std::string GetTagText(std::string_view tag) const;
  bool GetTagVisiblity(std::string_view tag) const;
  engine::Color GetTagColor(std::string_view tag) const;

  int GetPriceOfBlock(std::uint16_t id) const;
  int GetPriceOfClothes(std::string_view id) const;

 private:
  struct Model {
    Table<WorldFilter> filters;
    Table<WorldTag> tags;
    Common::Utils::OrderedMap<std::uint16_t, int> costOfBlocks;
    Table<int> costOfClothes;
  };
  static Model Parse(const JSONValue& json);
  const WorldTag* GetTag(std::string_view tag) const;

  std::optional<Model> model_;
};
