/*
 * Turns the catalogue's JSON text into a Model and answers lookups from it. DownloadModel chooses
 * the text, and ParseMain parses it, passes worlds and quests to the callbacks, and only then
 * replaces model_ and saves the text. The callbacks must therefore be set before loading. Lookups
 * check model_ first, since they may come before a catalogue is read.
 */
#include "economy/product_model.h"

#include "common/core/stored_record.h"
#include "economy/cost_data.h"
#include "engine/core/resources.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"

namespace Log = engine::Log;
namespace Store = engine::Store;
using Common::Managers::TranslationsManager;
using Common::Utils::JSONValue;

namespace {
// Checks IsObject first because rapidjson's FindMember may only be called on an object. The result
// refers into `object`, so the JSON document must outlive it.
const JSONValue& Member(const JSONValue& object, const char* name) {
  if (object.IsObject())
    if (auto member = object.FindMember(name); member != object.MemberEnd()) return member->value;
  throw std::runtime_error(std::string("The product model has no \"") + name + "\"");
}

template <class T>
std::vector<T> List(const JSONValue& object, const char* name) {
  const JSONValue& list = Member(object, name);
  if (!list.IsArray()) throw std::runtime_error(std::string("\"") + name + "\" is no list");
  return *Common::Utils::JSONHelper::Deserialize<std::vector<T>>(list);
}

// A repeated key makes the whole catalogue fail, where try_emplace alone would quietly keep the
// first record.
template <class T>
void AddNew(Common::Utils::OrderedMap<std::string, T>& table, const std::string& key, T record) {
  if (!table.try_emplace(key, std::move(record)).second)
    throw std::runtime_error("The product model has two \"" + key + "\"");
}

const WorldsSettingsModule& WorldsSettings() {
  return Gameplay::ModelManager::Of<WorldsSettingsModule>();
}
}  // namespace

void ZantheCraftModelDownloader::DownloadModel() {
  Log::Error("Model cannot be downloaded!");
  std::string kept = Store::GetText(KEY_BACKUP_MODEL);
  if (kept.empty()) {
    Log::Error("No first backup model, trying reading from file!");
  } else {
    try {
      return ParseMain(kept);
    } catch (const std::exception& error) {
      // Keeps a copy of the damaged text under another key, because parsing the built-in catalogue
      // below overwrites KEY_BACKUP_MODEL.
      Store::Set(Common::Utils::KeyForDamaged(KEY_BACKUP_MODEL, error.what()), kept);
    }
  }
  auto builtIn = engine::LoadText("Backup/zantheConfigurationBackup");
  if (!builtIn || builtIn->empty()) throw NoModelException("No zanthe model!");
  // This call is outside the try block, so an error in the built-in text reaches the caller.
  ParseMain(*builtIn);
}

void ZantheCraftModelDownloader::ParseMain(const std::string& text) {
  Log::Info("ZantheModel: ", text);
  rapidjson::Document json = Common::Utils::JSONHelper::Parse(text);
  // Parsed before the callbacks run, so damaged filters, tags or prices are found before worlds or
  // quests are passed on.
  Model model = Parse(json);
  if (parseWorlds) parseWorlds(Member(json, "worlds"));
  if (parseQuests) parseQuests(Member(json, "quests"));
  // Replaced only after the parsing and both callbacks have succeeded. An exception before this
  // line leaves the old model and the saved text as they were.
  model_ = std::move(model);
  Store::Set(KEY_BACKUP_MODEL, text);
}

ZantheCraftModelDownloader::Model ZantheCraftModelDownloader::Parse(const JSONValue& json) {
  if (!json.IsObject()) throw std::runtime_error("It is no JSON object");
  // These members must exist even if no callback is set to read them. Of "iaps", only its presence
  // is checked.
  for (const char* name : {"iaps", "worlds", "quests"}) Member(json, name);
  Model model;
  // Disabled filters are dropped before the check for duplicates, so one may share its id with an
  // enabled filter.
  for (auto& filter : List<WorldFilter>(json, "filters"))
    if (filter.isEnabled()) AddNew(model.filters, filter.id, filter);
  for (auto& tag : List<WorldTag>(json, "tags")) AddNew(model.tags, tag.value, tag);
  const JSONValue& cost = Member(json, "cost");
  // Unlike filters and tags, a price may be repeated, and the last one counts: 5 and then 7 for
  // the same block gives 7.
  for (const auto& price : List<CostData>(cost, "blocks"))
    model.costOfBlocks[price.TryToGetNumericId()] = price.cost;
  for (const auto& price : List<CostData>(cost, "clothes"))
    model.costOfClothes[price.id] = price.cost;
  return model;
}

const std::vector<PackageData>& ZantheCraftModelDownloader::GetIapPackages() const {
  // The coin packages are these four whether or not a catalogue is loaded.
  static const std::vector<PackageData> builtIn{
      {"free pack", "currencyshop.package.video", 100, "", "", "", "", 1},
      {"small pack", "currencyshop.package.small", 1000, "iap.1000", ""},
      {"medium pack", "currencyshop.package.medium", 10000, "iap.10000",
       "currencyshop.label.popular"},
      {"big pack", "currencyshop.package.big", 100000, "iap.100000",
       "currencyshop.label.bestvalue"}};
  return builtIn;
}

std::string ZantheCraftModelDownloader::GetPriceString(std::string_view iapId) const {
  for (const auto& package : GetIapPackages())
    if (package.iapIdentifier == iapId) return package.fakeCost;
  return "";
}

int ZantheCraftModelDownloader::FindCurrencySizeOfPackage(std::string_view identifier) const {
  // Packages paid by video are passed over, so the free pack's 100 coins are never returned here,
  // while "iap.1000" gives 1000.
  for (const auto& package : GetIapPackages())
    if (!package.isCostVideo() && package.iapIdentifier == identifier) return package.currencyCount;
  return 0;
}

const ZantheCraftModelDownloader::Table<WorldFilter>& ZantheCraftModelDownloader::GetFilters()
    const {
  static const Table<WorldFilter> builtIn{
      {"ALL", {"ALL", "shop.filters.all", "", 1}},
      {"NEWEST", {"NEWEST", "shop.filters.newest", "", 1}},
      {"POPULAR", {"POPULAR", "shop.filters.popular", "", 1}},
      {"MY_WORLDS", {"MY_WORLDS", "shop.filters.my_worlds", "", 1}}};
  // A loaded table replaces the built-in one and isn't merged with it. The reference points into
  // model_, so don't keep it across a call of ParseMain.
  return model_ ? model_->filters : builtIn;
}

const WorldFilter* ZantheCraftModelDownloader::GetFilter(std::string_view id) const {
  // There is no fallback to the built-in filters, so before loading even "ALL" gives null,
  // although GetFilters lists it.
  if (!model_) return nullptr;
  auto filter = model_->filters.find(id);
  return filter == model_->filters.end() ? nullptr : &filter->second;
}

const ZantheCraftModelDownloader::Table<WorldTag>& ZantheCraftModelDownloader::GetTags() const {
  static const Table<WorldTag> builtIn{{"new", {"new", "shop.tag.new", 1, "FFA600"}},
                                       {"popular", {"popular", "shop.tag.popular", 1, "FFFF00"}}};
  return model_ ? model_->tags : builtIn;
}

// The tag getters below share this lookup. Its pointer is valid only until model_ is replaced.
const WorldTag* ZantheCraftModelDownloader::GetTag(std::string_view tag) const {
  if (!model_) return nullptr;
  auto found = model_->tags.find(tag);
  return found == model_->tags.end() ? nullptr : &found->second;
}

std::string ZantheCraftModelDownloader::GetTagText(std::string_view tag) const {
  const WorldTag* found = GetTag(tag);
  return found ? found->text() : "";
}
bool ZantheCraftModelDownloader::GetTagVisiblity(std::string_view tag) const {
  const WorldTag* found = GetTag(tag);
  return found && found->isVisible();
}
engine::Color ZantheCraftModelDownloader::GetTagColor(std::string_view tag) const {
  const WorldTag* found = GetTag(tag);
  return found ? found->colorValue() : engine::Color{};
}

// A block without a price in the catalogue costs the default, just as when no catalogue is loaded.
int ZantheCraftModelDownloader::GetPriceOfBlock(std::uint16_t id) const {
  if (model_)
    if (auto price = model_->costOfBlocks.find(id); price != model_->costOfBlocks.end())
      return price->second;
  return WorldsSettings().GetCostOfBlockDefault();
}

// The default applies only while no catalogue is loaded. Once there is one, clothes that it
// doesn't list cost 0, unlike blocks in GetPriceOfBlock.
int ZantheCraftModelDownloader::GetPriceOfClothes(std::string_view id) const {
  if (!model_) return WorldsSettings().GetCostOfClothesDefault();
  auto price = model_->costOfClothes.find(id);
  return price == model_->costOfClothes.end() ? 0 : price->second;
}
