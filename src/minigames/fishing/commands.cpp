// The test-script commands and the developer buttons for fishing.
#include "engine/core/loop.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/command.h"
#include "framework/devtools/dev_fragment.h"
#include "minigames/fishing/fishing_manager.h"

namespace {
using Common::Managers::Manager;
using engine::Words;

const engine::Command fishingCommands[] = {
    {"fish",
     "tells the fish on the hook, or none; or: NAME, makes that fish bite next, such as Carp",
     [](const Words& words) -> std::string {
       // Without a word the command only reports; with one it sets nextFish.
       if (words.Count() == 0) {
         const Fish* fish = Manager::Get<FishingManager>().fishConfigOnHook().fish;
         return fish ? fish->codeName : "none";
       }
       // An unknown name leaves nextFish null, and the check below then fails the command.
       Manager::Get<FishingManager>().nextFish =
           Manager::Get<FishingManager>().fishes().Find(words[0]);
       if (!Manager::Get<FishingManager>().nextFish)
         throw std::runtime_error("there is no fish " + words[0]);
       return "";
     }},
    {"reel", "[SECONDS]: presses Space so that the bar stays on the fish, until the fight is over",
     [](const Words& words) {
       // Turns the time limit into a number of frames, 120 seconds by default.
       const int frames = int(words.NumberOr(0, 120) / engine::FrameSeconds);
       bool held = false;
       // Sends a key event only when the wanted state differs from the last one: three frames in a
       // row that want Space down give a single press.
       auto hold = [&](bool now) {
         if (std::exchange(held, now) == now) return;
         now ? engine::Devices::Press(engine::Key::Space)
             : engine::Devices::Release(engine::Key::Space);
       };
       // The fight is fetched anew for each check, because the frame run at the end of the loop
       // can end it.
       for (int i = 0; i < frames && Manager::Get<FishingManager>().fight(); ++i) {
         // Space is held while the bar is below the mark and let go once it has reached it, so the
         // bar hovers around the mark.
         hold(Manager::Get<FishingManager>().fight()->Bar() <
              Manager::Get<FishingManager>().fight()->Mark());
         engine::Loop::Frame(engine::FrameSeconds);
       }
       // The loop can end with Space still down, so it is released here, and one more frame runs
       // after that.
       hold(false);
       engine::Loop::Frame(engine::FrameSeconds);
       return "";
     }},
};

/// The developer button that sets which fish bites next. Each press picks the next fish of the
/// table; after the last one, the choice is random again.
const States::DevButton nextBite{120,
                                 [] {
                                   const Fish* next = Manager::Get<FishingManager>().nextFish;
                                   return "Bites next: " + (next ? next->name : "any fish");
                                 },
                                 [] {
                                   auto& game = Manager::Get<FishingManager>();
                                   const auto& all = game.fishes().fish;
                                   // nextFish points into the table's contiguous storage, so
                                   // adding 1 gives the following fish. With three fish the
                                   // presses go from null to the first, second and third, and back
                                   // to null, which means a random choice. An empty table stays at
                                   // null, as its data() equals its end.
                                   const Fish* next =
                                       game.nextFish ? game.nextFish + 1 : all.data();
                                   game.nextFish = next == all.data() + all.size() ? nullptr : next;
                                 }};

const States::DevButton nextRod{121,
                                [] {
                                  // In the order of FishingRodQuality, whose values start at 1,
                                  // hence the - 1 below.
                                  constexpr const char* Names[] = {"wooden", "silver", "golden"};
                                  return std::string("Rod: ") +
                                         Names[int(Manager::Get<FishingManager>().rod()) - 1];
                                },
                                [] {
                                  auto& game = Manager::Get<FishingManager>();
                                  // Since rods are numbered from 1, the current number is already
                                  // the zero-based index of the next rod. The modulo wraps it to 0
                                  // when it reaches RodCount.
                                  game.SetRodConfig(int(game.rod()) % FishingManager::RodCount);
                                }};
}  // namespace
