// A fixture for tests that need some of the game's managers.
#pragma once

#include "framework/managers/managers_container.h"
#include "tests/engine/fixture.h"

struct ServicesTest : EngineTest {
  ServicesTest() { box_.SetActive(false); }

  template <class T>
  T& Add() {
    return engine::CreateObject("service", &box_).Add<T>();
  }
  /// Initialises the added managers, in the order in which they were added.
  void Start() {
    box_.Add<Common::Managers::ManagersContainer>();
    box_.SetActive(true);
  }

 private:
  engine::Object& box_ = engine::CreateObject("managers");
};
