/*
 * Keeps the loaded scenes and the requests for more. Load only queues a request, which
 * FinishLoading builds later, while LoadNow builds at once; both end in Build, which reads the
 * scene's folder, links it and then activates its objects. Boot must run before any other scene is
 * made, since the first entry of `scenes` counts as the boot scene.
 */
#include "engine/core/scene.h"

#include <deque>

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/template_reader.h"

namespace engine {

namespace {
// The boot scene is the first. Unloaded scenes have an empty name, and are used again for new ones.
std::deque<Scene> scenes;
// A deque, as used above for `scenes`, keeps Scene addresses valid as it grows; these requests are
// shared with the callers, who can watch `done`.
std::vector<std::shared_ptr<SceneLoading>> loading;

void Build(SceneLoading& request) {
  Scene* scene = Lifecycle::NewScene(request.name);
  FolderReader reader("scenes/" + request.name, false);
  if (reader.Roots().empty()) {
    Log::Error("There is no scene \"", request.name, "\"");
    ++request.problems;
    // The rest still runs: a missing scene stays as an empty one of that name, and its request
    // becomes done.
    request.isMissing = true;
  }
  for (Object* root : reader.Roots()) root->MoveToScene(*scene);
  // Linking comes before activation, so that references are set by the time the objects become
  // active.
  request.problems += reader.Link();
  Lifecycle::Activate(reader.Roots());
  request.done = true;
}
}  // namespace

Scene* Lifecycle::NewScene(std::string_view name) {
  // A nameless scene that still has roots is passed over, so a new scene never starts with old
  // objects.
  for (Scene& scene : scenes)
    if (scene.name_.empty() && scene.Roots().empty()) {
      scene.name_ = name;
      return &scene;
    }
  Scene& scene = scenes.emplace_back();
  scene.name_ = name;
  return &scene;
}

Scene& Scenes::Boot() {
  if (scenes.empty()) Lifecycle::NewScene("Boot");
  return scenes.front();
}

std::shared_ptr<const SceneLoading> Scenes::Load(std::string_view name) {
  auto request = std::make_shared<SceneLoading>();
  request->name = name;
  loading.push_back(request);
  return request;
}

std::shared_ptr<const SceneLoading> Scenes::LoadNow(std::string_view name) {
  Boot();
  auto request = std::make_shared<SceneLoading>();
  request->name = name;
  Build(*request);
  return request;
}

void Scenes::FinishLoading() {
  Boot();
  // The list is emptied first, so a Load called during Build waits for the next FinishLoading and
  // doesn't disturb this loop.
  for (auto& request : std::exchange(loading, {})) Build(*request);
}

Scene* Scenes::Find(std::string_view name) {
  for (Scene& scene : scenes)
    if (scene.Name() == name && !name.empty()) return &scene;
  return nullptr;
}

void Scenes::Unload(std::string_view name) {
  Scene* scene = Find(name);
  if (!scene || scene == &Boot()) return;
  // Loops over a copy, because Destroy may change the list of roots.
  for (Object* root : std::vector(scene->Roots())) Destroy(root);
  Lifecycle::SetSceneName(*scene, "");
}

void Scenes::UnloadAll() {
  loading.clear();
  for (Scene& scene : scenes) {
    for (Object* root : std::vector(scene.Roots())) Destroy(root);
    // The boot scene loses its objects but keeps its name, so NewScene can't reuse it.
    if (&scene != &scenes.front()) Lifecycle::SetSceneName(scene, "");
  }
}

}  // namespace engine
