/*
 * Creates objects from templates in two ways: the spawner looks them up in a map that must be
 * filled by RegisterTemplate first, while InjectTemplate compares its public template with the one
 * last used and rebuilds its copy when they differ.
 */
#include "common/scene/spawners.h"

#include "engine/core/log.h"

namespace Common::Behaviours {

REGISTER_COMPONENT(SceneObjectsSpawner)

void SceneObjectsSpawner::RegisterTemplate(int enumValue, const std::string& filename) {
  std::string path = templatesDirectory + "/" + filename;
  auto loaded = engine::Load<engine::Template>(path);
  if (!loaded) throw std::runtime_error("Could not load template, path: " + path);
  // When the number is taken, try_emplace leaves the earlier template in place, so the map is
  // unchanged after the throw.
  if (!enumValuesToTemplates_.try_emplace(enumValue, loaded).second)
    throw std::runtime_error(engine::Join("There are two templates for enumValue ", enumValue));
}

const engine::Template& SceneObjectsSpawner::GetTemplate(int enumValue) const {
  auto found = enumValuesToTemplates_.find(enumValue);
  if (found != enumValuesToTemplates_.end()) return *found->second;
  throw std::runtime_error(
      engine::Join("There's no template registered to enumValue ", enumValue, "!"));
}

engine::Object& SceneObjectsSpawner::Spawn(int enumValue, engine::vec3 position,
                                           engine::quat rotation) const {
  return engine::Instantiate(GetTemplate(enumValue).Prototype(), position, rotation);
}

}  // namespace Common::Behaviours

REGISTER_COMPONENT(InjectTemplate)

engine::Object* InjectTemplate::injectedInstance() {
  // Only a change of template leads to a new copy; one that was destroyed elsewhere isn't made
  // again.
  if (injectedTemplate_ != injectTemplate) {
    injectedTemplate_ = injectTemplate;
    // The old copy goes even if the new template is null.
    engine::Destroy(injectedInstance_);
    if (injectTemplate) injectedInstance_ = engine::Instantiate(*injectTemplate, &Owner());
  }
  return injectedInstance_;
}
