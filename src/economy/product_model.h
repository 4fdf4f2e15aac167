#pragma once

#include <functional>
#include <stdexcept>

#include "common/core/json.h"
#include "common/core/ordered_map.h"
#include "common/scene/singletons.h"
#include "economy/package_data.h"
#include "economy/world_filter.h"

/// Thrown when neither the store nor the game's files hold a product model.
struct NoModelException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Reads the product model: the catalogue of the edition that sells worlds, with its worlds, their
/// filters and tags, and the prices of blocks and clothes. Until it is read, and in other editions,
/// built-in filters, tags and default prices are used.
class ZantheCraftModelDownloader : public Common::Managers::Singleton<ZantheCraftModelDownloader> {
 public:
  using JSONValue = Common::Utils::JSONValue;
  template <class T>
  using Table = Common::Utils::OrderedMap<std::string, T>;

  static constexpr auto KEY_BACKUP_MODEL = "zanthe_model_json";

  /// Callbacks that receive the "worlds" and "quests" members of the shop catalogue's JSON. If one
  /// of them throws, the catalogue counts as damaged.
  std::function<void(const JSONValue&)> parseWorlds, parseQuests;

  /// Reads the saved shop catalogue (the product model), or else the one that came with the game.
  /// Throws NoModelException if there is neither.
  void DownloadModel();
  /// Parses the shop catalogue's JSON text and saves it. If the text is damaged, throws and keeps
  /// the previous catalogue.
  void ParseMain(const std::string& text);

  const std::vector<PackageData>& GetIapPackages() const;
  /// Returns the package's `fakeCost`, which may be "", or "" for an unknown package. The app
  /// store's real price comes from IPlatform::PriceOf.
  std::string GetPriceString(std::string_view iapId) const;
  /// Returns the coins in a package that costs real money, or 0 for an unknown package.
  int FindCurrencySizeOfPackage(std::string_view identifier) const;

  const Table<WorldFilter>& GetFilters() const;
  /// Returns the world filter with this id; null if the id is unknown or no shop catalogue is
  /// loaded.
  const WorldFilter* GetFilter(std::string_view id) const;
  const Table<WorldTag>& GetTags() const;
  // A world tag's translated text, visibility and colour. For an unknown tag, or while no model is
  // read, they are "", false and white.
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
