// A fixture that loads the kitchen scene without a window, and a simulated cook who plays by taps.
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
  int orders = 9;         // the number of orders that he works on at once
  bool fumbles = false;   // taps random objects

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

  /// Spends the kitchen's money: first on new devices, then on the cheapest upgrades that raise
  /// prices.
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

  struct Item {
    Cooking::GameProduct* product;
    Slot* slot;  // null while the cook holds the item
    bool taken = false;
  };

  static bool Use(std::string_view device) {
    auto& kitchen = Cooking::WorkController::Current();
    auto* found = kitchen.workPlace->Find(device);
    if (auto* storage = dynamic_cast<Cooking::StorageDevice*>(found)) {
      for (const auto& slot : storage->slots())
        if (!slot->placedItem() && slot->CanTap(*kitchen.worker)) return kitchen.worker->Tap(*slot);
      return false;
    }
    auto* box = dynamic_cast<Cooking::ITapObject*>(found);
    return box && kitchen.worker->Tap(*box);
  }

  static bool Fumble() {
    auto& kitchen = Cooking::WorkController::Current();
    const auto items = kitchen.Owner().GetAllInChildren<Cooking::ITapObject>();
    kitchen.worker->Tap(*items[engine::Random::Range(0, static_cast<int>(items.size()))]);
    return true;
  }

  static bool HasRoom(std::string_view device) {
    auto* found = Cooking::WorkController::Current().workPlace->Find(device);
    auto* storage = dynamic_cast<Cooking::StorageDevice*>(found);
    return !storage || storage->GetPlacedProducts().size() < std::size_t(storage->slotsUnlocked);
  }

  bool TapSomething() const {
    auto& kitchen = Cooking::WorkController::Current();
    auto& worker = *kitchen.worker;
    std::vector<Item> items;
    for (auto* held : worker.heldProducts()) items.push_back({held, nullptr});
    for (auto* storage : kitchen.workPlace->GetDevicesOfType<Cooking::StorageDevice>())
      for (const auto& slot : storage->slots())
        if (slot->placedItem()) items.push_back({slot->placedItem(), slot});

    auto guests = kitchen.Owner().GetAllInChildren<Cooking::Customer>();
    std::erase_if(guests, [](auto* guest) { return !guest->HasOrdered(); });
    std::sort(guests.begin(), guests.end(),
              [](auto* a, auto* b) { return a->timer().timeLeft < b->timer().timeLeft; });
    if (std::ssize(guests) > orders) guests.resize(orders);
    for (auto* guest : guests) {
      if (worker.Held(guest->product().Key())) return worker.Tap(*guest);
      // Finds the item that needs the fewest further steps to the dish. The recipes are listed from
      // the last step to the first.
      const auto steps = kitchen.recipesList->GetRecipesToProduct(guest->product());
      Item* begun = Match(items, guest->product().Key());
      const Cooking::Recipe* next = nullptr;
      for (std::size_t i = 0; i < steps.size() && !begun; ++i) {
        next = steps[i];
        if (next->product) begun = Match(items, next->productScript()->Key());
      }
      if (begun) begun->taken = true;
      if (begun && begun->slot) {
        // An item that was put aside stays there until the next device has room for it.
        const bool cooked = dynamic_cast<Cooking::TimeDeviceSlot*>(begun->slot);
        if (worker.CanPickSomething() && begun->slot->CanTap(worker) &&
            (cooked || !next || HasRoom(next->device)))
          return worker.Tap(*begun->slot);
      } else if (begun || worker.heldProducts().empty()) {
        if (Use(next->device)) return true;
      }
    }
    // Throws away an item that no order needs.
    for (const Item& item : items)
      if (!item.taken && !guests.empty()) {
        if (!item.slot) return Use("trash.can");
        if (worker.CanPickSomething() && item.slot->CanTap(worker)) return worker.Tap(*item.slot);
      }
    // With full hands and no free stove, the cook puts an item on the table.
    return !worker.CanPickSomething() && !guests.empty() && Use("table");
  }

  static Item* Match(std::vector<Item>& items, const std::string& key) {
    for (Item& item : items)
      if (!item.taken && item.product->Key() == key) return &item;
    return nullptr;
  }
};
