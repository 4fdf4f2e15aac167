// The base class of tests that need scenes and frames. Each test starts with an empty engine and a
// clock that is stepped frame by frame.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/core/template.h"

class EngineTest : public testing::Test {
 protected:
  EngineTest() {
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    listener_ = engine::Log::Listen(
        [this](engine::LogLevel, const std::string& line) { log += line + "\n"; });
  }
  ~EngineTest() override {
    engine::Loop::Reset();
    engine::Log::StopListening(listener_);
  }

  /// Lets game time pass, frame by frame.
  void Pass(double seconds) { engine::Loop::Run(seconds); }
  void Frame() { engine::Loop::Frame(1.0 / 60); }

  std::string log;  // everything logged during the test

 private:
  int listener_;
};
