// A few of the game's services, for tests that need them.
#pragma once

#include "framework/managers/managers_container.h"
#include "tests/engine/fixture.h"

struct ServicesTest : EngineTest {
  ServicesTest() { box_.SetActive(false); }

  template <class T>
  T& Add() {
    return engine::CreateObject("service", &box_).Add<T>();
  }
  /// Initialises them, in the order they were added.
  void Start() {
    box_.Add<Common::Managers::ManagersContainer>();
    box_.SetActive(true);
  }

 private:
  engine::Object& box_ = engine::CreateObject("managers");
};
