#include <dlfcn.h>
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <iostream>
#include <optional>
#include <stdexcept>

#include "engine/core/random_sequence.h"
#include "engine/core/resources.h"
#include "engine/device.h"
#include "engine/graphics/window.h"
#include "tests/folder.h"

const std::string TestFolder = TEST_FOLDER;

std::string FreshFolder() {
  std::string name = std::filesystem::temp_directory_path() / "blocks-test-XXXXXX";
  return mkdtemp(name.data()) ? name : throw std::runtime_error("no folder for tests can be made");
}

namespace {
/// Starts the game's random numbers from the same seed for each test, so that a commit always gives
/// the same result. TEST_SEED=7 in the environment tries another seed.
class FixedSeed : public testing::EmptyTestEventListener {
 public:
  void OnTestStart(const testing::TestInfo&) override { sequence_.emplace(seed_); }
  void OnTestEnd(const testing::TestInfo& test) override {
    sequence_.reset();
    if (test.result()->Failed()) std::cout << "This failed with TEST_SEED=" << seed_ << std::endl;
  }

 private:
  static std::uint32_t SeedOfEnvironment() {
    const char* text = std::getenv("TEST_SEED");
    return text ? std::uint32_t(std::strtoul(text, nullptr, 10)) : 1;
  }

  const std::uint32_t seed_ = SeedOfEnvironment();
  std::optional<engine::Random::Sequence> sequence_;
};

/// Keeps a test's content, window and data folder from the tests that follow in the same process.
class CleanUp : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override {
    engine::Resources::UnmountAll();
    engine::Window::Close();
    engine::Window::SetSize(1280, 720);
    engine::Device::SetDataFolder("");
  }
};
}  // namespace

/// The GL driver keeps some memory until the process ends. The leak checker shall not report it.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  auto& listeners = testing::UnitTest::GetInstance()->listeners();
  listeners.Append(new FixedSeed);
  listeners.Append(new CleanUp);
#ifdef __SANITIZE_ADDRESS__
  // The leak checker knows the driver by its name only while the driver stays loaded.
  dlopen("/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so", RTLD_LAZY | RTLD_NODELETE);
#endif
  setenv("LC_ALL", "zh_CN.UTF-8", true);  // so that the translations are tested, too
  return RUN_ALL_TESTS();
}
