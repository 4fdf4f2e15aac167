// The engine's internal access to creating, calling and destroying objects. The game doesn't
// include this.
#pragma once

#include <span>

#include "engine/core/object.h"
#include "engine/core/scene.h"

namespace engine {

struct Lifecycle {
  // Creation
  static Object& NewObject(std::string_view name, Object* parent, bool prototype);
  /// Copies an object with its components and descendants, without activating the copy.
  static Object& Copy(const Object& original, Object* parent, bool prototype);
  /// Adds a component without calling OnCreated or OnEnabled; Activate does that.
  static Component& AddWithoutCallbacks(Object& object, const Type& type);
  /// Copies a component for `owner` without adding the copy to the owner's components. Component
  /// lookups don't find the copy, and the engine doesn't call it; only its holder does.
  static std::unique_ptr<Component> CopyDetached(const Component& original, Object& owner);
  /// Activates fully built objects and their descendants: calls every component's OnCreated, then
  /// every OnEnabled.
  static void Activate(std::span<Object* const> roots);
  /// Switches an object on or off without any callback. Use it only on one that was never active.
  static void SetActiveSelf(Object& object, bool active) { object.activeSelf_ = active; }
  static Scene* NewScene(std::string_view name);
  static void SetSceneName(Scene& scene, std::string_view name) { scene.name_ = name; }

  // Searches
  static const std::vector<Component*>& LiveOf(const Type& type) { return type.live_; }

  /// Sets the interpolated placement at which an object is rendered, without calling OnMoved.
  static void Show(Object& object, vec3 localPosition, quat localRotation);

  // The frame
  static void Call(Type::Hook hook);
  static void ResumeDueRoutines();
  static void ResumeStepRoutines();
  static void ResumeEndOfFrameRoutines();
  static void ForgetRoutines();
  /// Calls `visit` for every living component whose OnCreated has run, active or not.
  template <class Visit>
  static void ForAll(const Visit& visit) {
    for (const Type* type : Type::All())
      for (std::size_t i = 0; i < type->live_.size(); ++i)
        if (type->live_[i]->Alive() && type->live_[i]->created_) visit(*type->live_[i]);
  }
  static void Destroy(Object& object);
  static void Destroy(Component& component);
  /// Calls OnDisabled and OnDestroyed on everything that was destroyed, and frees it.
  static void RemoveDestroyed();

  /// Calls OnDisabled and OnDestroyed on all components of the object and its descendants.
  static void TearDown(Object& object);

 private:
  friend class Object;
  friend class Component;

  static void CopyTree(const Object& from, Object& to, CopyMap& copies,
                       std::vector<std::pair<const Component*, Component*>>& components);
  static void SetActiveFlags(Object& object, bool active);
  static void Create(Object& object);
  static void Enable(Object& object);
  static void Disable(Object& object);
  static void Create(Component& component);
  static void SetRunning(Component& component, bool running);
  static void MarkDestroyed(Object& object);
  static void MarkDestroyed(Component& component);
  static void Free(Object& object);
  static void StartNew();
};

}  // namespace engine
