// Base classes for singletons.
#pragma once

#include <memory>

#include "common/scene/keep_across_scenes.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/object.h"

namespace Common::Managers {

/// Base of a component class that has one instance: the first that a scene creates, or else one
/// that the first call of `get` creates.
///
///   class DeveloperWarning : public SceneSingleton<DeveloperWarning> { ... };
template <class T, bool Quiet = false>
class SceneSingleton : public engine::Component {
 public:
  DESCRIBE(SceneSingleton, engine::Component)

  /// Returns the instance, and creates one if there is none. Returns null while the game quits.
  static T* get() {
    if (isShuttingDown) return nullptr;
    if (T* current = instance) return current;
    T* found = engine::FindFirst<T>();
    if (!found) {
      std::string name = engine::DottedName(typeid(T));
      if (!Quiet) engine::Log::Warning("No instance of ", name, ", a temporary one is created.");
      engine::Object& object =
          engine::CreateObject((Quiet ? "Autocreated " : "Temp Instance of ") + name);
      found = &object.Add<T>();  // makes itself the instance
    }
    found->Owner().template GetOrAdd<Common::Utils::KeepAcrossScenesBehaviour>();
    found->BecomeInstance();
    return instance;
  }
  static void CreateIfNonExisting() { get(); }

  /// Called once, when this becomes the instance.
  virtual void Init() {}

  void OnCreated() override { BecomeInstance(); }
  void OnQuit() override {
    if (instance == this) {
      isShuttingDown = true;
      instance = nullptr;
    }
  }

 private:
  void BecomeInstance() {
    (void)&reset;
    if (instance || isShuttingDown) return;
    instance = static_cast<T*>(this);
    Init();
  }

  static inline engine::Ref<T> instance;
  static inline bool isShuttingDown = false;
  static inline const engine::LoopStep reset{engine::Phase::Reset, [] {
                                               instance = nullptr;
                                               isShuttingDown = false;
                                             }};
};

/// Base of a singleton that isn't a component. The first call of `get` creates it.
template <class T>
class Singleton {
 public:
  static T& get() {
    (void)&reset;
    if (!instance) instance = std::make_unique<T>();
    return *instance;
  }

 private:
  static inline std::unique_ptr<T> instance;
  static inline const engine::LoopStep reset{engine::Phase::Reset, [] { instance.reset(); }};
};

}  // namespace Common::Managers

namespace OlmCommon {
/// A SceneSingleton that logs nothing when it has to create its instance.
template <class T>
using SceneSingleton = Common::Managers::SceneSingleton<T, true>;
}  // namespace OlmCommon
