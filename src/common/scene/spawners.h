// Components that instantiate templates (prefabs) which are chosen while the game runs.
#pragma once

#include <map>

#include "engine/core/template.h"

namespace Common::Behaviours {

/// Instantiates templates by a number, such as the value of an enumeration.
class SceneObjectsSpawner : public engine::Component {
 public:
  std::string templatesDirectory;
  DESCRIBE(SceneObjectsSpawner, engine::Component, templatesDirectory)

  /// Loads the template `filename` from `templatesDirectory` and registers it under `enumValue`.
  /// Throws if it can't be loaded, or if `enumValue` is taken.
  void RegisterTemplate(int enumValue, const std::string& filename);
  /// Returns the template registered under `enumValue`. Throws if there is none.
  const engine::Template& GetTemplate(int enumValue) const;
  engine::Object& Spawn(int enumValue, engine::vec3 position, engine::quat rotation) const;

 private:
  std::map<int, std::shared_ptr<engine::Template>> enumValuesToTemplates_;
};

}  // namespace Common::Behaviours

/// Keeps one copy of a template below its object. If `injectTemplate` is changed, the next call
/// of injectedInstance replaces the copy.
class InjectTemplate : public engine::Component {
 public:
  std::shared_ptr<engine::Template> injectTemplate;
  DESCRIBE(InjectTemplate, engine::Component, injectTemplate)

  /// Returns the copy of the template, which is made anew if the template has changed. Null if no
  /// template is set, or if the copy was destroyed.
  engine::Object* injectedInstance();

  void OnStart() override { injectedInstance(); }
  void OnDestroyed() override { engine::Destroy(injectedInstance_); }

 private:
  /// The template that `injectedInstance_` was made from.
  std::shared_ptr<engine::Template> injectedTemplate_;
  engine::Ref<engine::Object> injectedInstance_;
};
