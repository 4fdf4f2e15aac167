// The folders of src/ stand in an order, docs/architecture.md, so that they never depend on each
// other in a ring.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <string>

#include "tests/folder.h"

TEST(Folders, IncludeOnlyThoseBeforeThem) {
  const std::string root = TestFolder + "/../";
  std::map<std::string, int> places;
  std::smatch found;
  // A folder's place is its row in the table of the document, counted from 0.
  std::ifstream document(root + "docs/architecture.md");
  for (std::string line; std::getline(document, line);)
    if (std::regex_search(line, found, std::regex("^\\| `(\\w+)/` \\|")))
      places.emplace(found[1], places.size());
  // Stops if the document can't be read or its rows no longer match the pattern.
  ASSERT_GT(places.size(), 20u);

  for (const auto& folder : std::filesystem::directory_iterator(root + "src")) {
    const std::string name = folder.path().filename();
    ASSERT_TRUE(places.contains(name)) << "src/" << name << " has no place in docs/architecture.md";
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      std::ifstream code(file.path());
      for (std::string line; file.is_regular_file() && std::getline(code, line);) {
        if (!line.starts_with("#include \"")) continue;
        // Cuts off the 10 characters before the path and the closing quote: engine/core/utf.h is
        // 17 of the 28 characters in its line.
        const std::string header = line.substr(10, line.size() - 11);
        const auto place = places.find(header.substr(0, header.find('/')));
        // A header whose first folder isn't in the table is skipped. A folder may include its own
        // headers, since the places are equal.
        if (place != places.end() && place->second > places[name])
          ADD_FAILURE() << file.path().lexically_relative(root) << " includes " << header
                        << ", which lies above it: ask through a port";
      }
    }
  }
}
