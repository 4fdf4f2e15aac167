/*
 * Checks which records the StatsManager queues, how they are written as JSON, and how Crannock
 * stores its batches. Most tests cause events or let time pass, then empty the queue with
 * DequeueToJSON() and look at the parsed records. As reading empties the queue, a second look
 * shows only what came after the first. The batch tests read the engine's store instead, where
 * each commit gets its own numbered key.
 */
#include "common/core/json.h"
#include "engine/bodies/body.h"
#include "engine/bodies/colliders.h"
#include "engine/store/store.h"
#include "framework/stats/crannock.h"
#include "framework/stats/errors_tracker_manager.h"
#include "framework/stats/stats_manager.h"
#include "tests/framework/services.h"

namespace {
using namespace Common::Managers;
using Common::Utils::JSONHelper::Parse;

struct Stats : ServicesTest {
  Stats() {
    Add<ErrorsTrackerManager>();
    Start();
  }
  // Member initializers run before the constructor's body, so this manager is there before the
  // ErrorsTrackerManager is added and Start() is called.
  StatsManager& stats = Add<StatsManager>();

  /// Empties the queue of records, and returns their names, such as "ping levelUp ".
  std::string QueuedNames() {
    std::string names, text = stats.DequeueToJSON();
    auto all = Parse(text);
    for (const auto& record : all["body"].GetArray())
      names += std::string(record["serversideId"].GetString()) + " ";
    return names;
  }
};

TEST_F(Stats, ARecordIsWrittenAsItsValuesFollowedByItsName) {
  // The category is written as an object that holds its number, the minigame's type as its name in
  // small letters.
  stats.BlockCategoryUnlock(StatsManager::BoughtProduct::UNLOCK_ALL_BASIC, 500, -200);
  stats.MinigameFinished(StatsManager::MinigameType::HAMMERTIME, false);
  EXPECT_EQ(stats.DequeueToJSON(),
            "{ \"body\" : [{\n\t\"category\" : {\n\t\t\"value__\" : 5\n\t},\n\t\"currency\" : 500,"
            "\n\t\"currencyDelta\" : -200,\n\t\"serversideId\" : \"unlockCategory\"\n},\n"
            "{\n\t\"minigameId\" : \"hammertime\",\n\t\"success\" : false,"
            "\n\t\"serversideId\" : \"minigameFinished\"\n}] }");
  EXPECT_EQ(stats.DequeueToJSON(), "{ \"body\" : [] }");
}

TEST_F(Stats, BuiltInWorldsAreRecordedUnderOneName) {
  // Buying a built-in world leaves no record. Entering it leaves one, under a common name in place
  // of its own.
  stats.OnWorldBought("me_1_pregenerated_5", 10, -5);
  EXPECT_EQ(QueuedNames(), "");
  stats.OnWorldEntered("me_1_pregenerated_5", 10);
  EXPECT_NE(stats.DequeueToJSON().find("\"pellmor.base\""), std::string::npos);
}

TEST_F(Stats, PingsAndFrameRatesAreRecordedRegularlyEvenInAPause) {
  engine::Clock::SetScale(0);
  stats.GetReporter<FPSStatReporter>()->currentMode = GameMode::Gameplay;
  stats.GetReporter<FPSStatReporter>()->additionalData = "world 7";
  // Steps of 0.02 seconds make 1 / 0.02 = 50 frames a second, which is written as the text
  // "50.00". The scale of 0 must not affect this.
  engine::Loop::Run(11, 0.02);
  auto all = Parse(stats.DequeueToJSON());
  ASSERT_EQ(all["body"].Size(), 2u);
  // The two records may come in either order, so the one with a text under "fps" is picked.
  const auto& average = all["body"][0]["fps"].IsString() ? all["body"][0] : all["body"][1];
  EXPECT_STREQ(average["fps"].GetString(), "50.00");
  EXPECT_STREQ(average["game_mode_name"].GetString(), "Gameplay");
  EXPECT_STREQ(average["data"].GetString(), "world 7");
}

TEST_F(Stats, AnAddedReporterIsAskedForARecordInEachFrame) {
  struct EverySecondFrame : StatReporter {
    int frames = 0;
    // GetStat() is asked only when this returns true: in five frames that is at the 2nd and the
    // 4th, hence two records.
    bool UpdateAndCheck() override { return ++frames % 2 == 0; }
    StatsManager::Stat GetStat() override { return {"frames", {{"count", frames}}}; }
  };
  EXPECT_FALSE(stats.GetReporter<EverySecondFrame>());
  stats.reporters.push_back(std::make_shared<EverySecondFrame>());
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_EQ(QueuedNames(), "frames frames ");
}

TEST_F(Stats, ErrorsAreCountedInOneRecord) {
  engine::Log::Error("one");
  engine::Log::Warning("not one");
  engine::Log::Error("two");
  Pass(5.1);
  auto all = Parse(stats.DequeueToJSON());
  ASSERT_EQ(all["body"].Size(), 1u);
  EXPECT_EQ(all["body"][0]["count"].GetInt(), 2);
  // Together the two waits last 9.6 seconds, and neither may bring a ping, which would show up
  // among the names.
  Pass(4.5);
  EXPECT_EQ(QueuedNames(), "") << "no errors, no record";
}

TEST_F(Stats, OnlyTheNewestRecordsAreKept) {
  // With the level-up below, one record more than the limit is queued, and the size must stay at
  // the limit.
  for (std::size_t i = 0; i < StatsManager::MostRecords; ++i) stats.Ping();
  stats.LevelUp(2);
  auto all = Parse(stats.DequeueToJSON());
  EXPECT_EQ(all["body"].Size(), StatsManager::MostRecords);
}

TEST_F(Stats, TheSampleComponentStoresABatchWhenItCollides) {
  engine::CreateObject("floor").Add<engine::BoxCollider>();
  engine::Object& sample = engine::CreateObject("sample");
  // The sample starts above the floor and falls onto it, which causes the collision.
  sample.SetPosition({0, 2, 0});
  sample.Add<engine::BoxCollider>();
  sample.Add<engine::Body>();
  // The component is found by its name at run time, so its class needn't be known here.
  sample.Add(*engine::Type::Find("Common.Connection.Test"));
  Pass(1);
  const auto batch = Parse(engine::Store::GetText(Common::Connection::Crannock::key(1)));
  ASSERT_EQ(batch.Size(), 3u);
  // The third entry of the batch points to the second by its index, 1.
  EXPECT_EQ(batch[2]["col"][1]["ref"].GetInt(), 1);
}

TEST_F(Stats, NewBatchesAreNumberedAfterTheStoredOnes) {
  using Common::Connection::Crannock;
  // Number 1 is taken, so the client must continue with 2 and leave the earlier text alone.
  engine::Store::Set(Crannock::key(1), "earlier");
  Crannock client;
  auto transaction = client.transaction();
  // The result stands for this entry's place in the batch. The family is entry 0 and the system
  // entry 1, which the later entries write as "ref".
  auto family = transaction.ensure("s", "family", {{"name", "Debian"}});
  auto system = transaction.lookup("s", "system", {{"name", "12"}, {"family", family}});
  // An empty value, as for the note, is written as null.
  transaction.insert("s", "login", {{"system", system}, {"player", 1337}, {"note", {}}});
  transaction.commit();
  EXPECT_EQ(engine::Store::GetText(Crannock::key(1)), "earlier");
  std::string ts = std::to_string(int(engine::Clock::UtcNow()));
  EXPECT_EQ(engine::Store::GetText(Crannock::key(2)),
            R"([{"ts":)" + ts + R"(,"sch":"s","tbl":"family","op":"ensure","col":[{"n":"name",)" +
                R"("v":"Debian"}]},{"ts":)" + ts +
                R"(,"sch":"s","tbl":"system","op":"lookup","col":[{"n":"name","v":"12"},)" +
                R"({"n":"family","ref":0}]},{"ts":)" + ts +
                R"(,"sch":"s","tbl":"login","op":"insert","col":[{"n":"system","ref":1},)" +
                R"({"n":"player","v":1337},{"n":"note","v":null}]}])");
  // An empty transaction still uses up a number, and stores "null".
  client.transaction().commit();
  EXPECT_EQ(engine::Store::GetText(Crannock::key(3)), "null");
}
}  // namespace
