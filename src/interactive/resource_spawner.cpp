#include "engine/core/object.h"
#include "engine/core/resources.h"
#include "engine/core/template.h"

/// Loads a template only when this component is created, and instantiates it. The copy is destroyed
/// with the component, so its textures can be released.
class ResourceSpawner : public engine::Component {
 public:
  std::string resourcesPath;           // the template's path in content/
  engine::Ref<engine::Object> parent;  // null: this component's object
  DESCRIBE(ResourceSpawner, engine::Component, resourcesPath, parent)
  REQUIRED(resourcesPath)

  void OnCreated() override {
    instance_ = engine::Instantiate(resourcesPath, parent ? parent.Get() : &Owner());
  }
  void OnDestroyed() override { engine::Destroy(instance_); }

 private:
  engine::Ref<engine::Object> instance_;
};
REGISTER_COMPONENT(ResourceSpawner)
