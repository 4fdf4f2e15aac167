// Tests of the kitchen's devices, its worker and its guests.
#include "tests/cooking/cook.h"

namespace {

using namespace Cooking;
using Status = TimeDeviceSlot::Status;

// Puts products, guests and devices into a chosen state, lets simulated time pass, and checks what
// the kitchen made of it. OnInteraction uses an object at once, while Tap only queues it, and the
// worker walks there during the following frames. Local KitchenScreen objects record what the
// kitchen reports to the player. Tests that play several rounds reset the kitchen between them,
// because the worker's hands and the slots keep their contents.
struct Kitchen : KitchenTest {
  // Puts a new dish straight into the worker's hands, without a walk. The argument is a file name
  // with hyphens, while keys have dots: "raw-pizza" is held as "raw.pizza".
  GameProduct& Take(std::string_view dish) {
    const auto original = engine::Load<engine::Template>("cooking/dishes/" + std::string(dish));
    auto& product = *engine::Instantiate(*original, &kitchen().Owner()).Get<GameProduct>();
    worker.PickUpProduct(product);
    return product;
  }
  StorageDeviceSlot& Slot(std::string_view device, int number = 0) {
    return *Find<StorageDevice>(device).slots()[number];
  }
  // Lists the keys in the order in which the worker holds them, so tests that compare two items
  // also check that order.
  std::string Held() const {
    std::string keys;
    for (const auto* held : worker.heldProducts()) keys += (keys.empty() ? "" : " ") + held->Key();
    return keys;
  }
  static std::string On(const StorageDeviceSlot& slot) {
    return slot.placedItem() ? slot.placedItem()->Key() : "";
  }
  /// Starts a day, and returns its first guest when he has just ordered `dish`. The second guest
  /// comes much later.
  Customer& SpawnGuest(std::string_view dish, float patience = 40) {
    kitchen().GenerateWave();
    kitchen().StartWave();
    const auto original = engine::Load<engine::Template>("cooking/dishes/" + std::string(dish));
    // The wave gets a pointer to the product inside the template, so the template is kept for as
    // long as the fixture lives.
    dishes.push_back(original);
    // Replaces the generated guests once the day has started. The first comes at second 0 with the
    // given patience, and the second at 9999, far beyond the time that the tests let pass.
    kitchen().wave->customers = {{original->Get<GameProduct>(), 0, patience},
                                 {original->Get<GameProduct>(), 9999, 40}};
    Customer* guest = nullptr;
    // The guest doesn't exist until some frame creates him, so he is looked up after every frame.
    // The limit ends the loop if nobody orders.
    for (int i = 0; i < 1000 && !(guest && guest->HasOrdered()); ++i) {
      Frame();
      guest = kitchen().Owner().GetInChildren<Customer>();
    }
    EXPECT_TRUE(guest && guest->HasOrdered());
    return *guest;
  }

  // The base constructor has already loaded the scene when this is bound, so the worker exists.
  Worker& worker = *kitchen().worker;
  std::vector<std::shared_ptr<engine::Template>> dishes;
};

TEST_F(Kitchen, StoveCooksADishAndThenBurnsIt) {
  auto& slot = dynamic_cast<TimeDeviceSlot&>(Slot("pizza.oven"));
  Take("raw-pizza");
  slot.OnInteraction(worker);
  EXPECT_EQ(Held(), "");
  EXPECT_EQ(slot.status(), Status::COOKING);
  EXPECT_FALSE(slot.CanTap(worker)) << "a dish can't be taken before it is done";
  // The dish is done by 6.1 seconds and burnt by 6.1 + 10.1 = 16.2. BURNING means that it is ready
  // and can still be saved.
  Pass(6.1);
  EXPECT_EQ(On(slot), "pizza");
  EXPECT_EQ(slot.status(), Status::BURNING);
  EXPECT_TRUE(slot.CanTap(worker));
  Pass(10.1);
  EXPECT_EQ(On(slot), "burnt.dish");
  EXPECT_EQ(slot.status(), Status::IDLE);
  Take("fresh-egg");
  // With the egg in one hand, the worker takes the burnt dish into the other. The trash can then
  // removes just one of the two.
  slot.OnInteraction(worker);
  Find<TrashDevice>("trash.can").OnInteraction(worker);
  EXPECT_EQ(Held(), "fresh.egg") << "burnt dishes are thrown away first";
}

TEST_F(Kitchen, StoveThatRefusesAnIngredientShowsWhatIsMissing) {
  struct : KitchenScreen {
    std::string shown;
    void ShowRecipeTutorial(GameProduct& dish) override { shown = dish.Key(); }
  } screen;
  Find("egg").Unlock();
  Find("pan").Unlock();
  // Each row has the item held and the dish whose recipe should be shown. The finished pizza leads
  // to no further dish, so nothing is shown for it.
  for (const auto& [held, recipe] : {std::pair{"flat-dough", "pizza"},
                                     {"fresh-egg", "omelette"},
                                     {"chopped-tomato", "pizza"},
                                     {"pizza", ""}}) {
    // Without this, the last row would still find "pizza" from the row before.
    screen.shown.clear();
    Take(held);
    EXPECT_FALSE(worker.Tap(Slot("pizza.oven")));
    EXPECT_EQ(screen.shown, recipe) << held;
    kitchen().ResetKitchen();
  }
}

TEST_F(Kitchen, PlayerIsToldThatTheCooksHandsAreFull) {
  struct : KitchenScreen {
    int told = 0;
    void OnHandsFull() override { ++told; }
  } screen;
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  Take("fresh-egg");
  EXPECT_TRUE(worker.Tap(Find<TrashDevice>("trash.can")));
  // No frame has passed since the tap, so the egg is still in his hand. Dropping the tap keeps it
  // there, and the next egg fills the second hand.
  worker.ResetQueue();
  EXPECT_EQ(screen.told, 0);
  Take("fresh-egg");
  // The oven is still cooking and the tomato box needs a free hand. Each refused tap tells the
  // player once, which makes two.
  EXPECT_FALSE(worker.Tap(Slot("pizza.oven")));
  EXPECT_FALSE(worker.Tap(Find<BaseIngredientDevice>("tomato")));
  EXPECT_EQ(screen.told, 2);
}

TEST_F(Kitchen, DishTakenInTimeIsNotBurnt) {
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  // Shortly before the dish burns: it is done by 6.1 seconds and would be burnt by 16.2.
  Pass(15.5);
  Slot("pizza.oven").OnInteraction(worker);
  EXPECT_EQ(Held(), "pizza");
  // Goes past the moment of burning, to show that the emptied slot doesn't bring forth a burnt
  // dish later.
  Pass(5);
  EXPECT_EQ(On(Slot("pizza.oven")), "");
}

TEST_F(Kitchen, IngredientsCombineOnATableInEitherOrder) {
  const char* pairs[][2] = {{"flat-dough", "fresh-tomato"},
                            {"fresh-tomato", "flat-dough"},
                            {"chopped-tomato", "flat-dough"}};
  for (const auto& [lying, held] : pairs) {
    Take(lying);
    Slot("table").OnInteraction(worker);
    Take(held);
    // The second use joins both items and hands over the result in one step, so the table is empty
    // afterwards.
    Slot("table").OnInteraction(worker);
    EXPECT_EQ(Held(), "raw.pizza") << held << " on " << lying;
    EXPECT_EQ(On(Slot("table")), "");
    kitchen().ResetKitchen();
  }
}

TEST_F(Kitchen, AnyPartOfTheTableTakesAProduct) {
  // Offsets from the middle of the table along x. The tap goes through screen coordinates, so this
  // also checks how a point is matched to the table.
  for (const float x : {-1.1f, -0.5f, 0.0f, 0.5f, 1.1f}) {
    Take("fresh-tomato");
    const engine::vec3 point = Find("table").Owner().Position() + engine::vec3(x, 0.9f, 0);
    worker.TapAt(kitchen().mainCam->ToScreen(point));
    Pass(3);
    EXPECT_EQ(Held(), "") << x;
    kitchen().ResetKitchen();
  }
}

TEST_F(Kitchen, IngredientBoxesRunOutAndOnlyTheFirstRefillIsFree) {
  struct : KitchenScreen {
    int asked = 0;
    void OnFillIngredients() override { ++asked; }
  } screen;
  auto& box = Find<BaseIngredientDevice>("tomato");
  EXPECT_TRUE(kitchen().TryToRefill()) << "full boxes don't use up the free refill";
  // Empties the box one portion at a time. Each tomato is disposed of at once, because the
  // worker's two hands would otherwise be full after the second.
  for (int i = 0; i < box.portionsMax; ++i) {
    box.OnInteraction(worker);
    worker.heldProducts().front()->Owner().SetParent(nullptr);
    worker.DisposeHeldItem(*worker.heldProducts().front());
  }
  EXPECT_EQ(box.portionsLeft(), 0);
  box.OnInteraction(worker);
  EXPECT_EQ(Held(), "");
  EXPECT_EQ(screen.asked, 1);

  EXPECT_EQ(kitchen().CalculateRestockPrice(), 0);
  EXPECT_TRUE(kitchen().TryToRefill());
  EXPECT_EQ(box.portionsLeft(), box.portionsMax);
  // Takes a portion so that the box is no longer full; a refill of full boxes would succeed
  // without being paid for.
  box.OnInteraction(worker);
  EXPECT_EQ(kitchen().CalculateRestockPrice(), 100);
  EXPECT_FALSE(kitchen().TryToRefill());
  // The refill costs 100, so 150 - 100 = 50 remain.
  kitchen().workData.SetMoney(150);
  EXPECT_TRUE(kitchen().TryToRefill());
  EXPECT_EQ(kitchen().workData.money(), 50);
}

TEST_F(Kitchen, DishPriceGrowsWithTheUpgradesOfItsDevice) {
  auto price = [&](std::string_view dish) { return Take(dish).Price(); };
  EXPECT_EQ(price("pizza"), 50);
  Find("pizza.oven").IncrementUpgradeLevel();
  EXPECT_EQ(price("pizza"), 52);
}

TEST_F(Kitchen, QuickServiceEarnsATip) {
  auto& guest = SpawnGuest("pizza");
  const GameProduct& pizza = Take("pizza");
  // The pizza costs 50, so the tip is 25 at first. After 8 of 40 seconds it is 15, and after 22 it
  // is gone. This fits a tip that shrinks evenly until half of the patience is used: 25 * (1 - 8 /
  // 20) = 15.
  EXPECT_EQ(guest.CalculateMoney(pizza), 75);
  Pass(8);
  EXPECT_EQ(guest.CalculateMoney(pizza), 65);
  Pass(14);
  EXPECT_EQ(guest.CalculateMoney(pizza), 50) << "more than half of the guest's patience is gone";
}

TEST_F(Kitchen, GuestAnimationsShowWaitingEatingAndJoy) {
  auto motion = [](Customer& guest) {
    return guest.Owner().GetInChildren<engine::Animator>()->StateName();
  };
  Customer& served = SpawnGuest("pizza");
  Pass(0.5);
  EXPECT_EQ(motion(served), "Sit");
  Take("pizza");
  served.OnInteraction(worker);
  Pass(1);
  EXPECT_EQ(motion(served), "Eat");
  Pass(2.6);
  EXPECT_EQ(motion(served), "Happy");
  Pass(1);
  EXPECT_EQ(motion(served), "Walk");

  Customer& hungry = SpawnGuest("pizza", 2);
  // His patience of 2 seconds is over by now, and the motion is read while he still shows his
  // anger.
  Pass(2.6);
  EXPECT_EQ(motion(hungry), "Impatient");
}

TEST_F(Kitchen, UpgradeEffectsOfUnlockedDevicesAddUp) {
  constexpr auto Patience = UpgradeEffect::PATIENCE;
  const WorkPlace& workPlace = *kitchen().workPlace;
  EXPECT_EQ(workPlace.GetUpgradeEffectSummarized(Patience), 0);
  float sum = 0;
  for (const char* key : {"plant", "music.box"}) {
    Find(key).Unlock();
    sum += Find(key).GetUpgradeValue(Patience);
  }
  EXPECT_FLOAT_EQ(workPlace.GetUpgradeEffectSummarized(Patience), sum);
  // The percent form is one less than the plain sum: a sum of 2.3 would give 1.3.
  EXPECT_FLOAT_EQ(workPlace.GetPercentUpgradeEffectSummarized(Patience), sum - 1);
}

TEST_F(Kitchen, GuestWhoHasGivenUpIsNotServed) {
  auto& guest = SpawnGuest("pizza", 3);
  Take("pizza");
  ASSERT_TRUE(worker.Tap(guest));
  Pass(0.05);
  ASSERT_TRUE(worker.busy());
  // Nearly stops the worker on his way, so that the guest's 3 seconds run out before he arrives.
  // Init must follow each change of baseSpeed for it to take effect.
  worker.baseSpeed = 0.01f;
  worker.Init();
  Pass(3.2);
  worker.baseSpeed = 100;
  worker.Init();
  Pass(0.5);
  // The worker arrives too late: he keeps the pizza, no money comes in, and the tap still counts
  // as finished.
  EXPECT_EQ(Held(), "pizza");
  EXPECT_EQ(kitchen().wave->moneyCollected, 0);
  EXPECT_FALSE(worker.busy());
}

TEST_F(Kitchen, EndingOrLeavingADayClearsTheKitchen) {
  for (bool left : {false, true}) {
    auto& guest = SpawnGuest("pizza");
    // Leaves one product in each place that must be cleared: the pizza with the eating guest, the
    // raw pizza in the oven and the egg in the hand. The first two must be handed over before the
    // egg, as he has only two hands.
    Take("pizza");
    Take("raw-pizza");
    guest.OnInteraction(worker);
    Slot("pizza.oven").OnInteraction(worker);
    Take("fresh-egg");
    EXPECT_GT(kitchen().wave->moneyCollected, 0);
    const int day = kitchen().workData.wave(), money = kitchen().workData.money();
    if (left)
      kitchen().LeaveWave();
    else
      kitchen().wave->timer = 1e6f;  // ends the day while the guest eats
    Frame();
    Frame();
    // A day that ends moves on to the next one, and a day that is left is played again. Likewise,
    // the collected money is paid out only when the day ends.
    EXPECT_EQ(kitchen().workData.wave(), day + !left);
    EXPECT_EQ(kitchen().wave->happyCustomers, 1) << "he has paid, although he was still eating";
    EXPECT_EQ(kitchen().workData.money() > money, !left);
    EXPECT_FALSE(kitchen().Owner().GetInChildren<GameProduct>());
    EXPECT_FALSE(kitchen().Owner().GetInChildren<Customer>());
    EXPECT_TRUE(kitchen().workPlace->AnySpotFree());
  }
}

TEST_F(Kitchen, LessonStopsTheTimersOfGuestsAndStoves) {
  struct : KitchenScreen {
    bool lesson = false;
    bool isTutorial() override { return lesson; }
  } screen;
  auto& guest = SpawnGuest("pizza", 20);
  screen.lesson = true;
  const float timer = kitchen().wave->timer;
  // Longer than the guest's patience of 20 seconds, yet he still waits and the wave's timer stands
  // still.
  Pass(30);
  EXPECT_TRUE(guest.HasOrdered());
  EXPECT_EQ(kitchen().wave->timer, timer);
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  // The stove still finishes its dish during a lesson; only the burning is held back.
  Pass(60);
  EXPECT_EQ(On(Slot("pizza.oven")), "pizza") << "nothing burns";
  screen.lesson = false;
  Pass(21);
  EXPECT_FALSE(guest.Alive() && guest.HasOrdered());
}

TEST_F(Kitchen, WorkerQueuesAtMostThreeTaps) {
  auto& box = Find<BaseIngredientDevice>("tomato");
  EXPECT_TRUE(worker.Tap(box));
  // The first tap leaves the queue in this frame and is carried out, so three more fit behind it
  // and the next is refused.
  Frame();
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(worker.Tap(box));
  EXPECT_FALSE(worker.Tap(box));
  Pass(10);
  EXPECT_EQ(Held(), "fresh.tomato fresh.tomato")
      << "the worker has two hands, so the other taps do nothing";
  EXPECT_TRUE(worker.Queue().empty());
}

TEST_F(Kitchen, WorkerServesOtherTapsWhileAStoveIsStillCooking) {
  auto& guest = SpawnGuest("pizza");
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  EXPECT_TRUE(worker.Tap(Slot("pizza.oven")));
  EXPECT_TRUE(worker.Tap(guest));
  EXPECT_TRUE(worker.Tap(Find<BaseIngredientDevice>("tomato")));
  // The pizza isn't done after 4 seconds, so the oven and the guest who wants it are passed over,
  // and the worker fetches the tomato. By 10 seconds it is done, and he takes it and serves the
  // guest.
  Pass(4);
  EXPECT_EQ(Held(), "fresh.tomato");
  Pass(6);
  EXPECT_GT(guest.paid(), 0) << "the worker went to the stove before the guest";
}

TEST_F(Kitchen, SecondTapOnAnOvenTakesTheFinishedDish) {
  auto& oven = Find<TimeDevice>("pizza.oven");
  // Written straight into the saved data, so Init has to read it again. At this level the oven has
  // a free slot beside the one with the pizza.
  kitchen().workData.SetUpgradeLevel(oven.Key(), 5);
  oven.Init();
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  Pass(6.1);
  Take("raw-pizza");
  Take("flat-dough");
  auto& free = oven.SlotFor(worker, oven.Owner().Position());
  // Both taps go to the same slot. The first puts the raw pizza there, and the second, finding it
  // still cooking, takes the finished pizza from the other slot. The dough was held first, so it
  // stays first.
  EXPECT_TRUE(worker.Tap(free));
  EXPECT_TRUE(worker.Tap(free));
  Pass(3);
  EXPECT_EQ(Held(), "flat.dough pizza");
}

TEST_F(Kitchen, EveryDeviceCanBeUnlockedAndHasASprite) {
  const auto keys = Kitchens::get().GetAllDevicesKeys();
  EXPECT_GE(keys.size(), 16u);
  for (const auto& key : keys) {
    Device* device = kitchen().workPlace->Find(key);
    ASSERT_TRUE(device) << key;
    EXPECT_TRUE(device->sprite) << key;
    device->Unlock();
  }
  // Called after all devices are unlocked and before the menu is read, so that the menu is taken
  // from the whole kitchen.
  kitchen().workPlace->InitDevices();
  const auto menu = kitchen().recipesList->GetAvaibleProducts();
  EXPECT_GE(menu.size(), 6u);
  for (const GameProduct* dish : menu) EXPECT_GE(dish->Price(), 50) << dish->Key();
}

}  // namespace
