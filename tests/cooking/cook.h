// A kitchen without a window, and somebody who cooks in it as a player does: by
// taps alone.
#pragma once

#include <algorithm>

#include "cooking/work_controller.h"
#include "engine/core/scene.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "ports/kitchens.h"
#include "tests/framework/services.h"

struct KitchenTest : ServicesTest {
  KitchenTest() {
    engine::Resources::MountContent();
    Add<Gameplay::ModelManager>();
    Start();
    Cooking::WorkData::currentKey = "test";
    engine::Scenes::LoadNow("Cooking");
    Frame();
  }
  Cooking::WorkController& kitchen() { return Cooking::WorkController::Current(); }
  template <class T = Cooking::Device>
  T& Find(std::string_view key) {
    return dynamic_cast<T&>(*kitchen().workPlace->Find(key));
  }
};

struct Cook {
  float reaction = 0.3f;  // seconds between two taps
  int orders = 9;         // that he has in mind at once
  bool fumbles = false;   // taps whatever there is

  /// Plays one day to its end, and returns its record. `watch` is called after every frame.
  Cooking::Wave PlayDay(const std::function<void()>& watch = [] {}) {
    auto& kitchen = Cooking::WorkController::Current();
    const int day = kitchen.workData.wave();
    kitchen.TryToRefill();
    kitchen.GenerateWave();
    kitchen.StartWave();
    float rest = 0;
    for (float time = 0; kitchen.workData.wave() == day; time += Step) {
      if (time > 1000) throw std::runtime_error("the day never ends");
      if ((rest -= Step) <= 0 && (fumbles ? Fumble() : !kitchen.worker->busy() && TapSomething()))
        rest = reaction;
      engine::Loop::Frame(Step);
      watch();
    }
    for (const auto& guest : kitchen.wave->customers)
      kitchen.workData.ProductTutorialShown(guest.product->Key());
    return *kitchen.wave;
  }

  /// Buys what is new, and then what is cheapest, as long as the money lasts.
  static void Spend() {
    auto& kitchen = Cooking::WorkController::Current();
    auto& data = kitchen.workData;
    auto pay = [&](int price) {
      if (data.money() < price) return false;
      data.SetMoney(data.money() - price);
      return true;
    };
    auto devices = kitchen.workPlace->devices();
    std::sort(devices.begin(), devices.end(), [](const auto& a, const auto& b) {
      return a->GetPrestigeRequired() < b->GetPrestigeRequired();
    });
    for (auto& device : devices)
      if (!device->Unlocked() && data.prestigeLevel() >= device->GetPrestigeRequired() &&
          pay(device->GetUnlockPrice()))
        device->Unlock();
    for (;;) {
      Cooking::Device* best = nullptr;
      for (auto& device : devices)
        if (device->Unlocked() && device->HasEffect(Cooking::UpgradeEffect::COINS) &&
            device->GetUpgradeLevel() < device->MaxLevel() &&
            (!best || device->GetUpgradePrice() < best->GetUpgradePrice()))
          best = device;
      if (!best || !pay(best->GetUpgradePrice())) break;
      best->IncrementUpgradeLevel();
    }
    kitchen.workPlace->InitDevices();
  }

 private:
  static constexpr float Step = 0.05f;
  using Slot = Cooking::StorageDeviceSlot;

  struct Thing {
    Cooking::GameProduct* product;
    Slot* slot;  // none: he holds it
    bool taken = false;
  };

  static bool Use(std::string_view device) {
    auto& kitchen = Cooking::WorkController::Current();
    auto* there = kitchen.workPlace->Find(device);
    if (auto* storage = dynamic_cast<Cooking::StorageDevice*>(there)) {
      for (const auto& slot : storage->slots())
        if (!slot->placedItem() && slot->CanTap(*kitchen.worker)) return kitchen.worker->Tap(*slot);
      return false;
    }
    auto* box = dynamic_cast<Cooking::ITapObject*>(there);
    return box && kitchen.worker->Tap(*box);
  }

  static bool Fumble() {
    auto& kitchen = Cooking::WorkController::Current();
    const auto things = kitchen.Owner().GetAllInChildren<Cooking::ITapObject>();
    kitchen.worker->Tap(*things[engine::Random::Range(0, static_cast<int>(things.size()))]);
    return true;
  }

  static bool HasRoom(std::string_view device) {
    auto* there = Cooking::WorkController::Current().workPlace->Find(device);
    auto* storage = dynamic_cast<Cooking::StorageDevice*>(there);
    return !storage || storage->GetPlacedProducts().size() < std::size_t(storage->slotsUnlocked);
  }

  bool TapSomething() const {
    auto& kitchen = Cooking::WorkController::Current();
    auto& worker = *kitchen.worker;
    std::vector<Thing> things;
    for (auto* held : worker.heldProducts()) things.push_back({held, nullptr});
    for (auto* storage : kitchen.workPlace->GetDevicesOfType<Cooking::StorageDevice>())
      for (const auto& slot : storage->slots())
        if (slot->placedItem()) things.push_back({slot->placedItem(), slot});

    auto guests = kitchen.Owner().GetAllInChildren<Cooking::Customer>();
    std::erase_if(guests, [](auto* guest) { return !guest->HasOrdered(); });
    std::sort(guests.begin(), guests.end(),
              [](auto* a, auto* b) { return a->timer().timeLeft < b->timer().timeLeft; });
    if (std::ssize(guests) > orders) guests.resize(orders);
    for (auto* guest : guests) {
      if (worker.Held(guest->product().Key())) return worker.Tap(*guest);
      // What he has already done for this one: the first that the last steps
      // can begin with.
      const auto steps = kitchen.recipesList->GetRecipesToProduct(guest->product());
      Thing* begun = Match(things, guest->product().Key());
      const Cooking::Recipe* next = nullptr;
      for (std::size_t i = 0; i < steps.size() && !begun; ++i) {
        next = steps[i];
        if (next->product) begun = Match(things, next->productScript()->Key());
      }
      if (begun) begun->taken = true;
      if (begun && begun->slot) {
        // What he put aside lies there until there is room for it.
        const bool cooked = dynamic_cast<Cooking::TimeDeviceSlot*>(begun->slot);
        if (worker.CanPickSomething() && begun->slot->CanTap(worker) &&
            (cooked || !next || HasRoom(next->device)))
          return worker.Tap(*begun->slot);
      } else if (begun || worker.heldProducts().empty()) {
        if (Use(next->device)) return true;
      }
    }
    // Nobody wants it any more.
    for (const Thing& thing : things)
      if (!thing.taken && !guests.empty()) {
        if (!thing.slot) return Use("trash.can");
        if (worker.CanPickSomething() && thing.slot->CanTap(worker)) return worker.Tap(*thing.slot);
      }
    // Both hands are full, and there is no room on the stoves.
    return !worker.CanPickSomething() && !guests.empty() && Use("table");
  }

  static Thing* Match(std::vector<Thing>& things, const std::string& key) {
    for (Thing& thing : things)
      if (!thing.taken && thing.product->Key() == key) return &thing;
    return nullptr;
  }
};
