// Everything in content/ must load without a word of complaint: unknown names, empty required
// fields and missing files are reported with file and line.
#include <filesystem>
#include <pugixml.hpp>

#include "engine/animation/controller.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/graphics/sprite.h"
#include "engine/sound/sound.h"
#include "framework/game_setup.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"

namespace {
using namespace engine;

// Loads the files that Resources lists by extension, and expects each load to succeed and its
// problem count to be zero. The fixture mounts the content folder and the test gallery first,
// since listing and loading both go through what is mounted. XML files are sorted by their root
// element, which decides how they are loaded. The check of translation keys reads the files from
// disk instead, and so sees all editions at once without mounting them.
struct Content : EngineTest {
  Content() {
    Resources::MountContent();
    Resources::Mount(TestFolder + "/gallery");
  }
  // T gives both the extensions to list and the type to load. A failed load doesn't stop the loop,
  // so one run names all the broken files.
  template <class T>
  void LoadEach() {
    for (const auto& [path, file] : Resources::List("", T::Extensions))
      EXPECT_TRUE(Load<T>(path)) << file;
  }
  // Reads the root's name without building an engine object. A file that can't be opened gives an
  // empty name, which matches none of the kinds that the callers look for.
  static std::string RootOf(const std::string& file) {
    pugi::xml_document document;
    document.load_file(file.c_str());
    return document.document_element().name();
  }
};

TEST_F(Content, TemplatesAndViewsAreWhole) {
  int count = 0;
  std::set<std::string> views;
  for (const auto& [path, file] : Resources::List("", Template::Extensions)) {
    if (path.starts_with("scenes/")) continue;
    std::string root = RootOf(file);
    if (root == "Material") {
      EXPECT_TRUE(Load<Material>(path)) << file;
    }
    // A view is loaded by its folder, not by its file: "UI/Gameplay/x.xml" becomes "UI/Gameplay".
    // The set joins several files of one folder into a single load.
    if (root == "view") views.insert(path.substr(0, path.rfind('/')));
    if (root != "object") continue;
    auto made = Load<Template>(path);
    ASSERT_TRUE(made) << file;
    EXPECT_EQ(made->Problems(), 0) << file;
    ++count;
  }
  // Without a least number, an empty listing would pass the loop above unseen.
  EXPECT_GT(count, 10);
  for (const auto& view : views) {
    auto made = Load<Template>(view);
    ASSERT_TRUE(made) << view;
    EXPECT_EQ(made->Problems(), 0) << view;
  }
  EXPECT_TRUE(views.contains("UI/Gameplay"));
  EXPECT_EQ(log.find("error: "), std::string::npos);
}

TEST_F(Content, ScenesAreWhole) {
  std::set<std::string> scenes;
  for (const auto& [path, file] : Resources::List("scenes", Template::Extensions))
    scenes.insert(path.substr(7, path.find('/', 7) - 7));
  EXPECT_TRUE(scenes.contains("Gallery"));
  for (const auto& name : scenes) EXPECT_EQ(Scenes::LoadNow(name)->problems, 0) << name;
}

/// What is mounted stays, so each edition has a process of its own.
TEST_F(Content, EditionsAreWhole) {
  // This style starts the test program anew for each child instead of only forking it, so the
  // child builds its own fixture and mounts.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  auto problems = [](const std::string& edition) {
    for (const auto& folder : EditionFolders(std::filesystem::path(edition).filename()))
      Resources::Mount(folder);
    int count = Scenes::LoadNow("MainScene")->problems + Scenes::LoadNow("Gameplay")->problems;
    // The listing covers everything mounted, so the prefix keeps only the files that come from the
    // edition's own folder.
    for (const auto& [path, file] : Resources::List("UI", Template::Extensions))
      if (file.starts_with(edition) && RootOf(file) == "object")
        count += Load<Template>(path)->Problems();
    return count;
  };
  for (const auto& entry : std::filesystem::directory_iterator(Device::GameFolder() + "/editions"))
    EXPECT_EXIT(std::_Exit(problems(entry.path())), testing::ExitedWithCode(0), "") << entry.path();
}

/// Else one game reads the translations of another.
TEST_F(Content, NoTwoTextsHaveTheSameKey) {
  std::map<std::string, std::string> texts;
  auto add = [&](const std::string& key, const std::string& text, const std::string& file) {
    // try_emplace keeps the first text of a key and returns that entry either way. The same key
    // with the same text passes, and with another text it fails.
    EXPECT_EQ(texts.try_emplace(key, text).first->second, text) << key << " in " << file;
  };
  for (const char* folder : {"/content", "/editions"})
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(Device::GameFolder() + folder)) {
      pugi::xml_document document;
      const std::string file = entry.path();
      if (!file.ends_with(".xml") || !document.load_file(file.c_str())) continue;
      for (const auto& found : document.select_nodes("//TranslateText[@translationKey]"))
        if (const auto text = found.node().attribute("defaultText"))
          add(found.node().attribute("translationKey").value(), text.value(), file);
      // Lists have no key for each entry, so one is built from the parent's key, or the given
      // default, and a running number: "rank.name.0", "rank.name.1". The number starts again at 0
      // in the next file.
      auto addList = [&](const char* list, const char* key, const char* text) {
        int number = 0;
        for (const auto& found : document.select_nodes(list))
          add(Join(found.node().parent().attribute("key").as_string(key), ".", number++),
              found.node().attribute(text).value(), file);
      };
      addList("//SurvivalRankManager/ranks", "rank.name", "name");
      addList("//GameOverState/quotes", "motivational.quote", "words");
    }
  EXPECT_GT(texts.size(), 100);
}

TEST_F(Content, ModelsPicturesMotionsAndSoundsLoad) {
  LoadEach<Mesh>();
  LoadEach<Sprite>();
  LoadEach<Controller>();
  LoadEach<Clip>();
  LoadEach<Sound>();
}

}  // namespace
