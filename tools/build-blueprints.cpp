// Turns the drawings in tools/blueprints/ into content/Blueprints/. Run it in the project's folder
// after changing one:  build/everyday/tools/build-blueprints
#include <filesystem>
#include <fstream>
#include <iostream>

#include "voxel/store/blueprint_drawing.h"

using namespace engine;

int main() {
  Resources::MountContent();
  std::filesystem::create_directories("content/Blueprints");
  int failures = 0;
  for (const auto& entry : std::filesystem::directory_iterator("tools/blueprints")) {
    // A drawing that can't be read or written is reported and skipped, so the others are still
    // built; the exit code is then 1.
    try {
      std::ifstream drawing(entry.path());
      // For example, tools/blueprints/a.txt becomes content/Blueprints/a.blueprint.
      auto name = "content/Blueprints/" + entry.path().stem().string() + ".blueprint";
      std::ofstream file(name, std::ios::binary);
      file << Dunmarl::BlueprintDrawing::Read(drawing).Serialize();
      // Flushing makes a failed write show here; the destructor of the stream would hide it.
      if (!file.flush()) throw std::runtime_error(name + " can't be written");
    } catch (const std::exception& error) {
      std::cerr << entry.path().string() << ": " << error.what() << '\n';
      ++failures;
    }
  }
  return failures ? 1 : 0;
}
