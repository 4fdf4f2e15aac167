// Scenes: sets of objects that are loaded and unloaded together.
//
// The scene "MainScene" is made of all files in content/scenes/MainScene/. Each holds <object>
// elements as a template does, with an `order` that sorts them over all the files, and perhaps the
// path of an object of another file as their `parent`.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"

namespace engine {

class Scene {
 public:
  const std::string& Name() const { return name_; }
  /// The objects without a parent, in their order.
  const std::vector<Object*>& Roots() const;

 private:
  friend class Object;
  friend struct Lifecycle;
  std::string name_;
  mutable std::vector<Object*> roots_;
  mutable bool lostRoots_ = false;
};

/// A scene that is being loaded.
struct SceneLoading {
  std::string name;
  bool done = false;
  bool isMissing = false;  // no file of the scene exists or could be read
  int problems = 0;
};

namespace Scenes {
/// The scene that objects without a parent are created in. It is never unloaded.
Scene& Boot();
/// Asks for a scene to be loaded at the start of the next frame, in addition to the loaded ones,
/// and returns the request. All its objects exist before the first OnCreated is called.
std::shared_ptr<const SceneLoading> Load(std::string_view name);
/// Loads a scene at once, in addition to the loaded ones, and returns the finished request.
std::shared_ptr<const SceneLoading> LoadNow(std::string_view name);
/// Destroys a scene's objects, as Destroy does. Does nothing for the boot scene, or for one that
/// isn't loaded.
void Unload(std::string_view name);
/// Returns the loaded scene of that name, or null.
Scene* Find(std::string_view name);

// Only the game loop calls the following.
void FinishLoading();
void UnloadAll();
}  // namespace Scenes

}  // namespace engine
