/*
 * Turns game events and periodic measurements into JSON records and queues them in memory. Event
 * methods pass a record name and its fields to Add, which serializes them at once and limits the
 * length of the queue. OnFrame polls the reporters and queues a record for each that says one is
 * due, while OnGui queues the pings. DequeueToJSON takes the whole queue out as one text.
 */
#include "framework/stats/stats_manager.h"

#include <cstdio>

#include "common/core/json.h"
#include "common/scene/misc.h"
#include "engine/core/clock.h"

// Adds the frame's real duration to the current mode's totals and to time_, which both modes
// share. A record is therefore due after 10 seconds in total, not 10 seconds per mode.
bool FPSStatReporter::UpdateAndCheck() {
  float frame = engine::Clock::UnscaledDelta();
  time_ += frame;
  auto& [seconds, count] = frames_[static_cast<int>(currentMode)];
  seconds += frame;
  ++count;
  return time_ > REPORT_TIME;
}

// Reports and clears only the current mode. After 6 seconds in Interface and just over 4 in
// Gameplay, the record covers the Gameplay frames, and the Interface frames wait for a record that
// falls due in that mode. Call it after UpdateAndCheck in the same mode, so that at least one
// frame has been counted.
Common::Managers::StatsManager::Stat FPSStatReporter::GetStat() {
  time_ = 0;
  auto [seconds, count] = std::exchange(frames_[static_cast<int>(currentMode)], {});
  char fps[32];
  // For example, 605 frames in 10.1 seconds give "59.90".
  std::snprintf(fps, sizeof fps, "%.2f", count / seconds);
  return {"fpsAvg",
          {{"fps", std::string(fps)},
           {"game_mode_name", std::string(engine::NameOf(currentMode))},
           {"data", additionalData}}};
}

namespace Common::Managers {

REGISTER_COMPONENT(StatsManager)

namespace {
// Records carry a key made from the enumerator's name, not its number, so reordering an enum
// leaves them unchanged, but renaming an enumerator can alter them.
template <class E>
std::string NameInRecords(E value) {
  return Utils::Misc::CustomNameToKey(engine::NameOf(value));
}

// The marker may stand anywhere in the id. WorldInRecords gives all such worlds one shared id, so
// records cannot tell them apart.
bool IsBuiltInWorld(const std::string& worldId) {
  return worldId.find("pregenerated") != std::string::npos;
}
std::string WorldInRecords(const std::string& id) {
  return IsBuiltInWorld(id) ? "pellmor.base" : id;
}
}  // namespace

// Defined here because the header only declares StatReporter before StatsManager, and the reporter
// classes need StatsManager::Stat.
StatsManager::StatsManager() : reporters{std::make_shared<FPSStatReporter>()} {}

// Takes the details by value because it adds the record's name to them. The queue holds finished
// text, so the 3001st record pushes out the oldest one.
void StatsManager::Add(const char* serversideId, Details details) {
  details["serversideId"] = std::string(serversideId);
  statsQueue_.push_back(Utils::JSONHelper::ToJSON(details));
  if (statsQueue_.size() > MostRecords) statsQueue_.pop_front();
}

std::string StatsManager::DequeueToJSON() {
  std::string all = "{ \"body\" : [";
  // The exchange empties the queue before the loop runs over the old records. Each record but the
  // first is preceded by a comma, and an empty queue gives an empty "body" array.
  for (bool first = true; const auto& stat : std::exchange(statsQueue_, {}))
    all += (std::exchange(first, false) ? "" : ",\n") + stat;
  return all + "] }";
}

void StatsManager::OnFrame() {
  for (const auto& reporter : reporters) {
    if (!reporter->UpdateAndCheck()) continue;
    Stat stat = reporter->GetStat();
    Add(stat.serversideId, std::move(stat.details));
  }
}

void StatsManager::OnGui() {
  double now = engine::Clock::SinceStart();
  if (now <= nextPingTime_) return;
  // Counts from now, not from the time that was due, so a long gap gives one ping instead of a
  // burst: after a ping at 47 seconds, the next comes after 57.
  nextPingTime_ = now + PING_INTERVALS;
  Ping();
}

void StatsManager::AdShownWithReason(AdReason reason) {
  Add("shownAdWithReason", {{"adReason", NameInRecords(reason)}});
}

void StatsManager::WaterfallStepTried(const std::string& stepid, int stepnumber,
                                      const std::string& steptype) {
  Add("waterfallStepTried",
      {{"stepid", stepid}, {"stepnumber", stepnumber}, {"steptype", steptype}});
}

void StatsManager::NotificationOpened(const std::string& type) {
  Add("notificationOpened", {{"notificationtype", type}});
}
void StatsManager::NotificationOpenedUnique(const std::string& type) {
  Add("notificationOpenedUnique", {{"notificationtype", type}});
}

void StatsManager::ItemBought(const std::string& itemId, int count) {
  Add("itemBought", {{"itemid", itemId}, {"count", count}});
}
void StatsManager::ItemPlaced(const std::string& itemCategory, const std::string& itemName) {
  Add("itemPlaced", {{"itemCategory", itemCategory}, {"itemName", itemName}});
}
void StatsManager::ItemUnlocked(const std::string& itemCategory, const std::string& itemName) {
  Add("itemUnlocked", {{"itemCategory", itemCategory}, {"itemName", itemName}});
}
void StatsManager::PellmorCraftAttempted(bool success, const std::string& itemCategory,
                                         const std::string& itemName) {
  Add("pellmorCraftAttempted",
      {{"success", success}, {"itemCategory", itemCategory}, {"itemName", itemName}});
}

void StatsManager::BlockBought(int boughtBlock, BoughtProduct blockCategory, int currentGold,
                               int delta) {
  // The category is stored as the enumerator itself, for which Value has its own alternative, and
  // does not pass through NameInRecords.
  Add("blockBought", {{"blockId", boughtBlock},
                      {"category", blockCategory},
                      {"currency", currentGold},
                      {"currencyDelta", delta}});
}
void StatsManager::BlockCategoryUnlock(BoughtProduct blockCategory, int currentGold, int delta) {
  Add("unlockCategory",
      {{"category", blockCategory}, {"currency", currentGold}, {"currencyDelta", delta}});
}
void StatsManager::ClothBought(const std::string& clothesId, int currentGold, int delta) {
  Add("clothesBought", {{"id", clothesId}, {"currency", currentGold}, {"currencyDelta", delta}});
}

void StatsManager::Blueprint(BlueprintAction action) {
  Add("blueprint", {{"action", NameInRecords(action)}});
}
void StatsManager::PellmorBlueprintCompleted(const std::string& blueprintId, bool wasInstant,
                                             float instantPercentageFilled) {
  Add("pellmorBlueprintCompleted", {{"blueprintId", blueprintId},
                                    {"wasInstant", wasInstant},
                                    {"instantPercentageFilled", instantPercentageFilled}});
}

void StatsManager::OnWorldBought(const std::string& id, int currentGold, int delta) {
  if (IsBuiltInWorld(id)) return;
  Add("worldBought", {{"worldId", id}, {"currency", currentGold}, {"currencyDelta", delta}});
}
void StatsManager::OnWorldEntered(const std::string& id, int currentGold) {
  Add("worldEntered",
      {{"worldId", WorldInRecords(id)}, {"currency", currentGold}, {"currencyDelta", 0}});
}
void StatsManager::OnWorldQuestFinished(const std::string& currentWorldId, const std::string& type,
                                        int questNumber, int currentGold) {
  Add("worldQuestFinished", {{"worldId", WorldInRecords(currentWorldId)},
                             {"questType", type},
                             {"currency", currentGold},
                             {"numberOfQuest", questNumber}});
}

void StatsManager::MinigameFinished(MinigameType minigameId, bool success) {
  Add("minigameFinished", {{"minigameId", NameInRecords(minigameId)}, {"success", success}});
}

}  // namespace Common::Managers
