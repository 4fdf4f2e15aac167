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
  int problems = 0;
};

namespace Scenes {
/// Where objects without a parent belong; it is never unloaded.
Scene& Boot();
/// Adds a scene beside those that are there. All its objects exist before the first OnCreated.
/// It appears between two frames.
std::shared_ptr<const SceneLoading> Load(std::string_view name);
/// The same, before the call returns.
std::shared_ptr<const SceneLoading> LoadNow(std::string_view name);
/// Destroys a scene's objects at the end of the frame. Does nothing if it isn't loaded.
void Unload(std::string_view name);
/// None unless it is loaded.
Scene* Find(std::string_view name);

// For the loop.
void FinishLoading();
void UnloadAll();
}  // namespace Scenes

}  // namespace engine
