// Copies of templates (prefabs) that are chosen while the game runs.
#pragma once

#include <map>

#include "engine/core/template.h"

namespace Common::Behaviours {

/// Makes copies of templates that go by numbers, such as the values of an enumeration.
class SceneObjectsSpawner : public engine::Component {
 public:
  std::string templatesDirectory;
  DESCRIBE(SceneObjectsSpawner, engine::Component, templatesDirectory)

  // Throw if there is no such template, or if the number is taken.
  void RegisterTemplate(int enumValue, const std::string& filename);
  const engine::Template& GetTemplate(int enumValue) const;
  engine::Object& Spawn(int enumValue, engine::vec3 position, engine::quat rotation) const;

 private:
  std::map<int, std::shared_ptr<engine::Template>> enumValuesToTemplates_;
};

}  // namespace Common::Behaviours

/// Keeps one copy of a template below its object. The template may be changed for another at any
/// time; the copy follows when it is next asked for.
class InjectTemplate : public engine::Component {
 public:
  std::shared_ptr<engine::Template> injectTemplate;
  DESCRIBE(InjectTemplate, engine::Component, injectTemplate)

  /// None without a template.
  engine::Object* injectedInstance();

  void OnStart() override { injectedInstance(); }
  void OnDestroyed() override { engine::Destroy(injectedInstance_); }

 private:
  std::shared_ptr<engine::Template> injectedTemplate_;  // that the copy was made from
  engine::Ref<engine::Object> injectedInstance_;
};
