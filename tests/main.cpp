#include <dlfcn.h>
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <stdexcept>

#include "tests/folder.h"

const std::string TestFolder = TEST_FOLDER;

std::string FreshFolder() {
  std::string name = std::filesystem::temp_directory_path() / "blocks-test-XXXXXX";
  return mkdtemp(name.data()) ? name : throw std::runtime_error("no folder for tests can be made");
}

/// What the drawing library keeps until the end is not ours to free.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
#ifdef __SANITIZE_ADDRESS__
  // It is known by its name only if it is still there when the last window was closed.
  dlopen("/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so", RTLD_LAZY | RTLD_NODELETE);
#endif
  setenv("LC_ALL", "zh_CN.UTF-8", true);  // so that the translations are tested, too
  return RUN_ALL_TESTS();
}
