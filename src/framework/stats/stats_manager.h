#pragma once

#include <deque>
#include <memory>
#include <variant>

#include "common/core/ordered_map.h"
#include "framework/managers/manager.h"

/// Tells whether the player is in the world or in a menu.
enum class GameMode { Interface, Gameplay };
DESCRIBE_ENUM(GameMode, Interface, Gameplay)

struct StatReporter;

namespace Common::Managers {

/// Collects what happens in the game as records for a statistics server. Nothing sends them:
/// the newest `MostRecords` stay in memory until the game ends.
class StatsManager : public Manager {
 public:
  static constexpr double PING_INTERVALS = 10;  // real seconds between two "ping" records
  static constexpr std::size_t MostRecords = 3000;
  DESCRIBE(StatsManager, Manager)

  enum class AdReason {
    PELLMOR_TITLE,
    PELLMOR_PAUSE,
    PELLMOR_BLOCKS_ALL,
    PELLMOR_BLOCKS_BASIC,
    PELLMOR_BLOCKS_ORGANIC,
    PELLMOR_BLOCKS_CUSTOM,
    PELLMOR_BLOCKS_FURNITURE,
    PELLMOR_CLOTHES,
    PELLMOR_REMOVEADS,
    PELLMOR_PETS,
    MERLOW_TITLE,
    MERLOW_HOME,
    MERLOW_MAKEUP,
    MERLOW_CLOTHES,
    PELLMOR_CURRENCY,
    PELLMOR_DOUBLE_REWARD,
    COOKING_BETWEEN_STAGE,
    COOKING_RENEW_ITEMS,
    COOKING_CURRENCY,
    GRAVET_ITEM,
    GRAVET_TANK_BUY,
    GRAVET_ARMORY,
    GRAVET_SUMMARY,
    GRAVET_TITLE,
    PELLMOR_MAX_WORLDS_INCREASE,
    PELLMOR_RESPAWN,
    PELLMOR_GET_RESOURCES,
    PELLMOR_UNLOCK_CRAFTABLE,
    PELLMOR_CURE,
    PELLMOR_FISHING,
    PELLMOR_BASE_UI_STATE
  };
  enum class BoughtProduct {
    INVALID,
    BASIC_BLOCK,
    FURNITURE_BLOCK,
    ORGANIC_BLOCK,
    CUSTOM_BLOCK,
    UNLOCK_ALL_BASIC,
    UNLOCK_ALL_FURNITURE,
    UNLOCK_ALL_CUSTOM,
    UNLOCK_ALL_ORGANIC,
    CLOTHES,
    TANK,
    CONSUMABLE
  };
  enum class BlueprintAction { INVALID, BASIC_BLOCK, MANUALLY_FILLED, AUTO_FILLED, CRAFTED };
  enum class MinigameType { INVALID, DUCKS, DANCE, HAMMERTIME, FISH, HEAL, INSTRUMENTS };

  using Value = std::variant<bool, int, float, std::string, BoughtProduct>;
  using Details = Utils::OrderedMap<std::string, Value>;
  /// One record: the name by which the server knows its kind, and its fields.
  struct Stat {
    const char* serversideId;
    Details details;
  };

  StatsManager();
  /// The sources of periodic records. The list begins with an FPSStatReporter.
  std::vector<std::shared_ptr<StatReporter>> reporters;
  /// Returns the first reporter of that class, or null if there is none.
  template <class T>
  T* GetReporter() const {
    for (const auto& reporter : reporters)
      if (auto* found = dynamic_cast<T*>(reporter.get())) return found;
    return nullptr;
  }

  // The functions from here to Ping each queue one statistics record. In them, `currentGold` is the
  // balance of coins, and `delta` its change.
  void AdShown() { Add("shownAd"); }
  void AdShownWithReason(AdReason reason);
  void AdShownSuccessBasedOnCallbacks(const std::string& stepid) {
    Add("shownAdSuccessFromCallback", {{"stepid", stepid}});
  }
  void AdShownSuccessBasedOnTime(const std::string& stepid) {
    Add("shownAdSuccessFromTime", {{"stepid", stepid}});
  }
  void WaterfallStepTried(const std::string& stepid, int stepnumber, const std::string& steptype);
  void AdClicked() { Add("clickedAd"); }
  void RewardedAdShown() { Add("rewardedAdShown"); }
  void RemoveAdsClicked() { Add("clickedRemoveAds"); }
  void AdsRemoved() { Add("adsRemoved"); }
  void CrosspromoShown() { Add("crosspromoShown"); }
  void CrosspromoClicked() { Add("crosspromoClicked"); }
  void SeeOtherGamesClicked() { Add("clickedSeeOtherGames"); }
  void AdditionalButtonClicked(int buttonNo) {
    Add("additionalButtonClicked", {{"buttonNo", buttonNo}});
  }
  void PaymentInit(const std::string& productId) { Add("paymentInit", {{"productId", productId}}); }
  void PaymentSuccess(const std::string& productId) {
    Add("paymentSuccess", {{"productId", productId}});
  }
  void NotificationsAccepted() { Add("notificationsAccepted"); }
  void NotificationOpened(const std::string& type);
  void NotificationOpenedUnique(const std::string& type);
  void ItemCrafted() { Add("itemCrafted"); }
  void ItemBought(const std::string& itemId, int count);
  void ItemPlaced(const std::string& itemCategory, const std::string& itemName);
  void ItemUnlocked(const std::string& itemCategory, const std::string& itemName);
  void ConsumableBought(const std::string& item) { Add("consumableBought", {{"item_id", item}}); }
  void PellmorCraftAttempted(bool success, const std::string& itemCategory,
                             const std::string& itemName);
  void PellmorBlocksPlaced(int count) { Add("pellmorBlocksPlaced", {{"count", count}}); }
  void BlockBought(int boughtBlock, BoughtProduct blockCategory, int currentGold, int delta);
  void BlockCategoryUnlock(BoughtProduct blockCategory, int currentGold, int delta);
  void ClothBought(const std::string& clothesId, int currentGold, int delta);
  void OfferPackBought(const std::string& offerId) { Add("offerPackBought", {{"id", offerId}}); }
  void TankBought() { Add("tankBought"); }
  void BoughtUpgrade() { Add("boughtUpgrade"); }
  void CookingUpgradeBought() { Add("cookingUpgradeBought"); }
  void DailyChestOpened() { Add("dailyChestOpen"); }
  void Blueprint(BlueprintAction action);
  void PellmorBlueprintCompleted(const std::string& blueprintId, bool wasInstant,
                                 float instantPercentageFilled);
  /// Queues the record of a world's purchase, except for a world that came with the game.
  /// OnWorldEntered and OnWorldQuestFinished record such a world as "pellmor.base".
  void OnWorldBought(const std::string& id, int currentGold, int delta);
  void OnWorldEntered(const std::string& id, int currentGold);
  void OnWorldQuestFinished(const std::string& currentWorldId, const std::string& type,
                            int questNumber, int currentGold);
  void CommonWorldEntered(int id) { Add("commonWorldEntered", {{"worldId", id}}); }
  void QuestCompleted(int questNo) { Add("questCompleted", {{"questNo", questNo}}); }
  void LevelUp(int playerLevel) { Add("levelUp", {{"playerLevel", playerLevel}}); }
  void PlayerMovement(int distance) { Add("playerMovement", {{"distance", distance}}); }
  void PellmorPlayerDeath(int wave) { Add("pellmorPlayerDeath", {{"wave", wave}}); }
  void MinigameFinished(MinigameType minigameId, bool success);
  void FishingSuccess() { Add("fishingSuccess"); }
  void FishingFailure() { Add("fishingFailure"); }
  void ChatbotLaunched() { Add("chatbotLaunched"); }
  void ChatbotMessageSend() { Add("chatbotMessageSend"); }
  void ShareClicked() { Add("shareClicked"); }
  void RankingClicked() { Add("rankingClicked"); }
  void AchievementsClicked() { Add("achievementsClicked"); }
  void DrawingStarted(int category) { Add("drawingStarted", {{"category", category}}); }
  void OnMultiRoomCreated() { Add("multiRoomCreated"); }
  void OnMultiRoomJoined() { Add("multiRoomJoined"); }
  void ErrorsOccurred(int count) { Add("errorsOccured", {{"count", count}}); }
  void Ping() { Add("ping"); }

  /// Empties the queue and returns its records as one JSON text, the oldest first.
  std::string DequeueToJSON();

  void Init() override {}
  void OnFrame() override;
  void OnGui() override;

 private:
  void Add(const char* serversideId, Details details = {});

  std::deque<std::string> statsQueue_;  // each record's JSON text
  double nextPingTime_ = PING_INTERVALS;
};
DESCRIBE_ENUM_IN(StatsManager, AdReason, PELLMOR_TITLE, PELLMOR_PAUSE, PELLMOR_BLOCKS_ALL,
                 PELLMOR_BLOCKS_BASIC, PELLMOR_BLOCKS_ORGANIC, PELLMOR_BLOCKS_CUSTOM,
                 PELLMOR_BLOCKS_FURNITURE, PELLMOR_CLOTHES, PELLMOR_REMOVEADS, PELLMOR_PETS,
                 MERLOW_TITLE, MERLOW_HOME, MERLOW_MAKEUP, MERLOW_CLOTHES, PELLMOR_CURRENCY,
                 PELLMOR_DOUBLE_REWARD, COOKING_BETWEEN_STAGE, COOKING_RENEW_ITEMS,
                 COOKING_CURRENCY, GRAVET_ITEM, GRAVET_TANK_BUY, GRAVET_ARMORY, GRAVET_SUMMARY,
                 GRAVET_TITLE, PELLMOR_MAX_WORLDS_INCREASE, PELLMOR_RESPAWN, PELLMOR_GET_RESOURCES,
                 PELLMOR_UNLOCK_CRAFTABLE, PELLMOR_CURE, PELLMOR_FISHING, PELLMOR_BASE_UI_STATE)
DESCRIBE_ENUM_IN(StatsManager, BlueprintAction, INVALID, BASIC_BLOCK, MANUALLY_FILLED, AUTO_FILLED,
                 CRAFTED)
DESCRIBE_ENUM_IN(StatsManager, MinigameType, INVALID, DUCKS, DANCE, HAMMERTIME, FISH, HEAL,
                 INSTRUMENTS)

}  // namespace Common::Managers

/// A source of periodic records; StatsManager polls those in its list of `reporters`.
struct StatReporter {
  virtual ~StatReporter() = default;
  /// Called each frame, also while the game is paused. Returns true when a record is due.
  virtual bool UpdateAndCheck() = 0;
  /// Returns the record of the period that has just ended, and begins a new period.
  virtual Common::Managers::StatsManager::Stat GetStat() = 0;
};

/// Reports the average frame rate, separately for each GameMode.
struct FPSStatReporter : StatReporter {
  static constexpr float REPORT_TIME = 10;  // real seconds between two records
  GameMode currentMode = GameMode::Interface;
  std::string additionalData;  // the id of the current world, which is added to each record

  bool UpdateAndCheck() override;
  Common::Managers::StatsManager::Stat GetStat() override;

 private:
  struct Frames {
    double seconds = 0;
    int count = 0;
  };
  Frames frames_[EnumeratorsOfGameMode.size()];
  float time_ = 0;
};
