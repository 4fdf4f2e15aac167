#include "engine/core/scene.h"

#include <algorithm>
#include <deque>

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/template_reader.h"

namespace engine {

namespace {
std::deque<Scene> scenes;  // the boot scene first; a name that is empty is free
std::vector<std::shared_ptr<SceneLoading>> loading;

void Build(SceneLoading& request) {
  Scene* scene = Lifecycle::NewScene(request.name);
  struct Entry {
    double order;
    Object* object;
    std::string parent;
    ReadContext* context;
  };
  std::vector<Entry> entries;
  std::deque<std::string> sources;  // contexts point into them
  std::deque<ReadContext> contexts;
  for (const auto& [path, file] : Resources::List("scenes/" + request.name, ".xml")) {
    const std::string& source = sources.emplace_back(Resources::ReadFile(file));
    ReadContext& context = contexts.emplace_back(file, source);
    pugi::xml_document document;
    for (const auto& node : context.Parse(document).children("object")) {
      Object& object = ReadObject(node, nullptr, false, context);
      entries.push_back({node.attribute("order").as_double(), &object,
                         node.attribute("parent").value(), &context});
    }
  }
  if (contexts.empty()) {
    Log::Error("There is no scene \"", request.name, "\"");
    ++request.problems;
  }
  std::stable_sort(entries.begin(), entries.end(),
                   [](auto& a, auto& b) { return a.order < b.order; });
  std::vector<Object*> roots;
  for (auto& entry : entries) {
    entry.object->MoveToScene(*scene);
    if (entry.parent.empty()) roots.push_back(entry.object);
  }
  for (auto& entry : entries) {
    if (entry.parent.empty()) continue;
    auto parent = std::find_if(entries.begin(), entries.end(),
                               [&](auto& other) { return other.object->Name() == entry.parent; });
    if (parent == entries.end())
      entry.context->Problem("no object \"" + entry.parent + "\" in the scene's files");
    else
      entry.object->SetParent(parent->object, Placement::KeepLocal);
  }
  for (auto& context : contexts) context.LinkAll();
  for (Object* root : roots) BindFields(*root, contexts.front());
  for (auto& context : contexts) request.problems += context.Problems();
  Lifecycle::Activate(roots);
  request.done = true;
}
}  // namespace

Scene* Lifecycle::NewScene(std::string_view name) {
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
  for (Object* root : std::vector(scene->Roots())) Destroy(root);
  Lifecycle::SetSceneName(*scene, "");
}

void Scenes::UnloadAll() {
  loading.clear();
  for (Scene& scene : scenes) {
    for (Object* root : std::vector(scene.Roots())) Destroy(root);
    if (&scene != &scenes.front()) Lifecycle::SetSceneName(scene, "");
  }
}

}  // namespace engine
