// What stoves, tables, hands and guests do with a dish.
#include "tests/cooking/cook.h"

namespace {

using namespace Cooking;
using Status = TimeDeviceSlot::Status;

struct Kitchen : KitchenTest {
  GameProduct& Take(std::string_view dish) {
    const auto look = engine::Load<engine::Template>("cooking/dishes/" + std::string(dish));
    auto& product = *engine::Instantiate(*look, &kitchen().Owner()).Get<GameProduct>();
    worker.PickUpProduct(product);
    return product;
  }
  StorageDeviceSlot& Slot(std::string_view device, int number = 0) {
    return *Find<StorageDevice>(device).slots()[number];
  }
  std::string Held() const {
    std::string keys;
    for (const auto* held : worker.heldProducts()) keys += (keys.empty() ? "" : " ") + held->Key();
    return keys;
  }
  static std::string On(const StorageDeviceSlot& slot) {
    return slot.placedItem() ? slot.placedItem()->Key() : "";
  }
  /// Somebody sits there and has just ordered. Another one comes much later.
  Customer& Guest(std::string_view dish, float patience = 40) {
    kitchen().GenerateWave();
    kitchen().StartWave();
    const auto look = engine::Load<engine::Template>("cooking/dishes/" + std::string(dish));
    dishes.push_back(look);
    kitchen().wave->customers = {{look->Get<GameProduct>(), 0, patience},
                                 {look->Get<GameProduct>(), 9999, 40}};
    Customer* guest = nullptr;
    for (int i = 0; i < 1000 && !(guest && guest->HasOrdered()); ++i) {
      Frame();
      guest = kitchen().Owner().GetInChildren<Customer>();
    }
    EXPECT_TRUE(guest && guest->HasOrdered());
    return *guest;
  }

  Worker& worker = *kitchen().worker;
  std::vector<std::shared_ptr<engine::Template>> dishes;
};

TEST_F(Kitchen, AStoveCooksAndThenBurns) {
  auto& slot = dynamic_cast<TimeDeviceSlot&>(Slot("pizza.oven"));
  Take("raw-pizza");
  slot.OnInteraction(worker);
  EXPECT_EQ(Held(), "");
  EXPECT_EQ(slot.status(), Status::COOKING);
  EXPECT_FALSE(slot.CanTap(worker)) << "it can't be taken yet";
  Pass(6.1);
  EXPECT_EQ(On(slot), "pizza");
  EXPECT_EQ(slot.status(), Status::BURNING);
  EXPECT_TRUE(slot.CanTap(worker));
  Pass(10.1);
  EXPECT_EQ(On(slot), "burnt.dish");
  EXPECT_EQ(slot.status(), Status::IDLE);
  Take("fresh-egg");
  slot.OnInteraction(worker);
  Find<TrashDevice>("trash.can").OnInteraction(worker);
  EXPECT_EQ(Held(), "fresh.egg") << "what is burnt goes first";
}

TEST_F(Kitchen, WhatIsTakenInTimeIsntBurnt) {
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  Pass(15.5);
  Slot("pizza.oven").OnInteraction(worker);
  EXPECT_EQ(Held(), "pizza");
  Pass(5);
  EXPECT_EQ(On(Slot("pizza.oven")), "");
}

TEST_F(Kitchen, TwoThingsComeTogetherWhicheverIsHeld) {
  const char* pairs[][2] = {{"flat-dough", "fresh-tomato"}, {"fresh-tomato", "flat-dough"}};
  for (const auto& [lying, held] : pairs) {
    Take(lying);
    Slot("table").OnInteraction(worker);
    Take(held);
    Slot("table").OnInteraction(worker);
    EXPECT_EQ(Held(), "raw.pizza") << held << " on " << lying;
    EXPECT_EQ(On(Slot("table")), "");
    kitchen().ResetKitchen();
  }
}

TEST_F(Kitchen, BoxesRunOutAndAreFilledOnceADayForNothing) {
  struct : KitchenScreen {
    int asked = 0;
    void OnFillIngredients() override { ++asked; }
  } screen;
  auto& box = Find<BaseIngredientDevice>("tomato");
  EXPECT_TRUE(kitchen().TryToRefill()) << "which takes nothing away while all are full";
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
  box.OnInteraction(worker);
  EXPECT_EQ(kitchen().CalculateRestockPrice(), 100);
  EXPECT_FALSE(kitchen().TryToRefill());
  kitchen().workData.SetMoney(150);
  EXPECT_TRUE(kitchen().TryToRefill());
  EXPECT_EQ(kitchen().workData.money(), 50);
}

TEST_F(Kitchen, ADishIsWorthWhatItWasMadeOn) {
  auto price = [&](std::string_view dish) { return Take(dish).Price(); };
  EXPECT_EQ(price("pizza"), 50);
  Find("pizza.oven").IncrementUpgradeLevel();
  EXPECT_EQ(price("pizza"), 52);
}

TEST_F(Kitchen, QuickServiceEarnsATip) {
  auto& guest = Guest("pizza");
  const GameProduct& pizza = Take("pizza");
  EXPECT_EQ(guest.CalculateMoney(pizza), 75);
  Pass(8);
  EXPECT_EQ(guest.CalculateMoney(pizza), 65);
  Pass(14);
  EXPECT_EQ(guest.CalculateMoney(pizza), 50) << "more than half of his patience is gone";
}

TEST_F(Kitchen, GuestsEatCheerAndComplain) {
  auto motion = [](Customer& guest) {
    return guest.Owner().GetInChildren<engine::Animator>()->StateName();
  };
  Customer& served = Guest("pizza");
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

  Customer& hungry = Guest("pizza", 2);
  Pass(2.6);
  EXPECT_EQ(motion(hungry), "Impatient");
}

TEST_F(Kitchen, EffectsOfUnlockedDevicesAddUp) {
  constexpr auto Patience = UpgradeEffect::PATIENCE;
  const WorkPlace& place = *kitchen().workPlace;
  EXPECT_EQ(place.GetUpgradeEffectSummarized(Patience), 0);
  float sum = 0;
  for (const char* key : {"plant", "music.box"}) {
    Find(key).Unlock();
    sum += Find(key).GetUpgradeValue(Patience);
  }
  EXPECT_FLOAT_EQ(place.GetUpgradeEffectSummarized(Patience), sum);
  EXPECT_FLOAT_EQ(place.GetPercentUpgradeEffectSummarized(Patience), sum - 1);
}

TEST_F(Kitchen, WhoGaveUpIsNotServed) {
  auto& guest = Guest("pizza", 3);
  Take("pizza");
  ASSERT_TRUE(worker.Tap(guest));
  Pass(0.05);
  ASSERT_TRUE(worker.busy());
  worker.baseSpeed = 0.01f;
  worker.Init();
  Pass(3.2);
  worker.baseSpeed = 100;
  worker.Init();
  Pass(0.5);
  EXPECT_EQ(Held(), "pizza");
  EXPECT_EQ(kitchen().wave->moneyCollected, 0);
  EXPECT_FALSE(worker.busy());
}

TEST_F(Kitchen, NothingStaysWhenADayEndsOrIsLeft) {
  for (bool left : {false, true}) {
    auto& guest = Guest("pizza");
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
      kitchen().wave->timer = 1e6f;  // while he eats
    Frame();
    Frame();
    EXPECT_EQ(kitchen().workData.wave(), day + !left);
    EXPECT_EQ(kitchen().workData.money() > money, !left);
    EXPECT_FALSE(kitchen().Owner().GetInChildren<GameProduct>());
    EXPECT_FALSE(kitchen().Owner().GetInChildren<Customer>());
    EXPECT_TRUE(kitchen().workPlace->AnySpotFree());
  }
}

TEST_F(Kitchen, ALessonStopsTheClocks) {
  struct : KitchenScreen {
    bool lesson = false;
    bool isTutorial() override { return lesson; }
  } screen;
  auto& guest = Guest("pizza", 20);
  screen.lesson = true;
  const float timer = kitchen().wave->timer;
  Pass(30);
  EXPECT_TRUE(guest.HasOrdered());
  EXPECT_EQ(kitchen().wave->timer, timer);
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  Pass(60);
  EXPECT_EQ(On(Slot("pizza.oven")), "pizza") << "nothing burns";
  screen.lesson = false;
  Pass(21);
  EXPECT_FALSE(guest.Alive() && guest.HasOrdered());
}

TEST_F(Kitchen, ThreeTapsWaitBehindTheOneHeGoesTo) {
  auto& box = Find<BaseIngredientDevice>("tomato");
  EXPECT_TRUE(worker.Tap(box));
  Frame();
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(worker.Tap(box));
  EXPECT_FALSE(worker.Tap(box));
  Pass(10);
  EXPECT_EQ(Held(), "fresh.tomato fresh.tomato") << "the others are left out: he has two hands";
  EXPECT_TRUE(worker.Queue().empty());
}

TEST_F(Kitchen, WhoIsSentToAStoveTooEarlyDoesOtherThingsMeanwhile) {
  auto& guest = Guest("pizza");
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  EXPECT_TRUE(worker.Tap(Slot("pizza.oven")));
  EXPECT_TRUE(worker.Tap(guest));
  EXPECT_TRUE(worker.Tap(Find<BaseIngredientDevice>("tomato")));
  Pass(4);
  EXPECT_EQ(Held(), "fresh.tomato");
  Pass(6);
  EXPECT_GT(guest.paid(), 0) << "the stove kept its turn before the guest";
}

TEST_F(Kitchen, ASecondTapOnAnOvenTakesWhatIsDone) {
  auto& oven = Find<TimeDevice>("pizza.oven");
  kitchen().workData.SetUpgradeLevel(oven.Key(), 5);
  oven.Init();
  Take("raw-pizza");
  Slot("pizza.oven").OnInteraction(worker);
  Pass(6.1);
  Take("raw-pizza");
  Take("flat-dough");
  auto& free = oven.SlotFor(worker, oven.Owner().Position());
  EXPECT_TRUE(worker.Tap(free));
  EXPECT_TRUE(worker.Tap(free));
  Pass(3);
  EXPECT_EQ(Held(), "flat.dough pizza");
}

TEST_F(Kitchen, EachDeviceIsNamedLikeItsFileAndWorks) {
  const auto keys = Kitchens::get().GetAllDevicesKeys();
  EXPECT_GE(keys.size(), 16u);
  for (const auto& key : keys) {
    Device* device = kitchen().workPlace->Find(key);
    ASSERT_TRUE(device) << key;
    EXPECT_TRUE(device->sprite) << key;
    device->Unlock();
  }
  kitchen().workPlace->InitDevices();
  const auto menu = kitchen().recipesList->GetAvaibleProducts();
  EXPECT_GE(menu.size(), 6u);
  for (const GameProduct* dish : menu) EXPECT_GE(dish->Price(), 50) << dish->Key();
}

}  // namespace
