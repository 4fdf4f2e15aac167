// Objects (entities, nodes) make up the scenes; components give them behaviour.
//
//   class Spinner : public Component {
//    public:
//     float speed = 90;
//     DESCRIBE(Spinner, Component, speed)
//     void OnFrame() override { Owner().Rotate({0, speed * Clock::Delta(), 0}); }
//   };
//   REGISTER_COMPONENT(Spinner)        // in the .cpp
//
//   Object& top = CreateObject("top"); // or Instantiate(template)
//   top.Add<Spinner>().speed = 180;
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/layers.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/core/type.h"

namespace engine {

class Collider;
struct Contact;
class Scene;
struct Lifecycle;
struct SharedName;

/// Base of all behaviour. The On... functions are called by the engine; override them publicly.
/// An exception in one of them is logged and ends that call alone.
class Component : public Referable {
 public:
  DESCRIBE(Component, void)

  ~Component() override;

  Object& Owner() const { return *owner_; }
  const Type& GetType() const { return *type_; }

  /// Enables or disables the component. A disabled one gets no frame, physics-step or GUI
  /// callbacks, but its routines and contact callbacks go on.
  void SetEnabled(bool enabled);
  bool Enabled() const { return enabled_; }
  /// True if the component is enabled and its object is active.
  bool Running() const { return running_; }

  RunningRoutine StartRoutine(Routine routine);
  void StopRoutines();

  // Creation and destruction
  virtual void OnCreated() {}  // called on creation, or else when the object first becomes active
  virtual void OnEnabled() {}
  virtual void OnStart() {}  // called once, before the first of the per-frame callbacks
  virtual void OnDisabled() {}
  /// Called on removal, usually at the frame's end; only if OnCreated ran.
  virtual void OnDestroyed() {}
  // Every frame
  virtual void OnPhysicsStep() {}  // 50 times a second; motion in it is interpolated (body.h)
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnGui() {}  // once a frame, after every OnLateFrame, also at time scale 0
  // Events
  virtual void OnPause(bool) {}  // the window lost (true) or got back the focus
  virtual void OnQuit() {}
  virtual void OnTriggerBegin(Collider&) {}
  virtual void OnTriggerStay(Collider&) {}
  virtual void OnTriggerEnd(Collider&) {}
  virtual void OnContactBegin(const Contact&) {}
  virtual void OnContactStay(const Contact&) {}
  virtual void OnContactEnd(const Contact&) {}
  virtual void OnVisible() {}  // some camera began to see the renderer of this object
  virtual void OnInvisible() {}
  /// Called when the object's transform changes for the first time since the transform was last
  /// read. The change is still under way, so only set a flag here, and read the transform later.
  virtual void OnMoved() {}

 private:
  friend class Object;
  friend struct Lifecycle;
  friend struct RoutineTask;

  Object* owner_ = nullptr;
  const Type* type_ = nullptr;
  bool enabled_ = true, running_ = false, created_ = false, started_ = false, destroyed_ = false;
  std::uint32_t liveIndex_ = 0;
  std::int32_t callIndex_[4] = {-1, -1, -1, -1};
  std::vector<std::shared_ptr<RoutineTask>> routines_;
};

enum class Placement { KeepWorld, KeepLocal };
/// Whether a search also looks at objects that are switched off.
enum class Search { Active, All };

/// A node of the scene tree, with a name, a transform, components and children. Templates are
/// objects, too: prototypes, whose components can be read and written but are never called.
class Object final : public Referable {
 public:
  ~Object() override;

  const std::string& Name() const;
  void SetName(std::string_view name);
  const std::string& Tag() const;
  void SetTag(std::string_view tag);
  int Layer() const { return layer_; }
  void SetLayer(int layer) { layer_ = layer; }
  void SetLayerOfTree(int layer);
  /// The name of the template or object that this one was copied from; empty if it is no copy.
  const std::string& TemplateName() const { return templateName_; }
  bool IsPrototype() const { return prototype_; }

  // The tree
  Object* Parent() const { return parent_; }
  Object& Root();
  void SetParent(Object* parent, Placement placement = Placement::KeepWorld);
  int ChildCount() const { return static_cast<int>(LivingChildren().size()); }
  Object& Child(int index) const { return *LivingChildren().at(index); }
  /// Returns a copy of the list of children, so that children can be added and removed while the
  /// caller iterates over it.
  std::vector<Object*> Children() const { return LivingChildren(); }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
  bool IsInside(const Object& ancestor) const;
  /// Finds a descendant by its name or by a path such as "a/b", at any depth, trying direct
  /// children first. Inactive ones count. Returns null if there is none.
  Object* Find(std::string_view path) const;
  /// The scene that the object's root belongs to.
  Scene& GetScene() const;
  void MoveToScene(Scene& scene);

  bool ActiveSelf() const { return activeSelf_; }
  /// True if the object and all its parents are switched on.
  bool Active() const { return active_; }
  void SetActive(bool active);

  // Placement. Positions and rotations are in world space unless the name says "Local".
  vec3 LocalPosition() const { return localPosition_; }
  quat LocalRotation() const { return localRotation_; }
  vec3 LocalScale() const { return localScale_; }
  void SetLocalPosition(vec3 position);
  void SetLocalRotation(quat rotation);
  void SetLocalScale(vec3 scale);
  vec3 Position() const;
  quat Rotation() const;
  /// The world scale. It is approximate under rotated parents with non-uniform scale.
  vec3 Scale() const;
  void SetPosition(vec3 position);
  void SetRotation(quat rotation);
  vec3 Angles() const { return ToEuler(Rotation()); }
  void SetAngles(vec3 degrees) { SetRotation(FromEuler(degrees)); }
  void SetLocalAngles(vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  /// Rotates the object about its local axes.
  void Rotate(vec3 degrees) { SetLocalRotation(localRotation_ * FromEuler(degrees)); }
  void LookAt(vec3 point, vec3 up = engine::Up);
  vec3 Forward() const { return Rotation() * engine::Forward; }
  vec3 Up() const { return Rotation() * engine::Up; }
  vec3 Right() const { return Rotation() * engine::Right; }
  /// The local-to-world matrix.
  const mat4& Matrix() const;
  vec3 ToWorld(vec3 localPoint) const { return vec3(Matrix() * vec4(localPoint, 1)); }
  vec3 ToLocal(vec3 worldPoint) const;
  /// Counts how often the position was set, so that a layout can tell when code moved the object.
  std::uint32_t Moves() const { return moves_; }

  // Components
  template <class T>
  T& Add() {
    return static_cast<T&>(Add(Type::Of<T>()));
  }
  /// Adds a component. If the object is active, its OnCreated has run when this returns.
  Component& Add(const Type& type);
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

  /// The first component that is a T, which may be a base class or an interface. Null if there is
  /// none.
  template <class T>
  T* Get() const;
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  /// Finds a T on this object or on the nearest parent that has one; null if there is none.
  template <class T>
  T* GetInParents(Search search = Search::Active) const;
  /// Finds the first T on this object or below it, depth first; null if there is none.
  template <class T>
  T* GetInChildren(Search search = Search::Active) const;
  template <class T>
  std::vector<T*> GetAll() const;
  template <class T>
  std::vector<T*> GetAllInChildren(Search search = Search::Active) const;

  /// Calls the operation on each component that has one of this name. False if none has.
  bool Send(std::string_view operation, std::string_view argument = {});

 private:
  friend class Component;
  friend class Scene;
  friend struct Lifecycle;
  friend struct NameIndex;

  explicit Object(bool prototype) : prototype_(prototype) {}
  template <class Visit>
  bool Walk(Search search, const Visit& visit) const;
  /// Whether searches for components may return `component`: false if it was destroyed while this
  /// object lives on.
  bool Findable(const Component& component) const { return component.Alive() || !Alive(); }
  void MarkMoved();
  void MarkShown();
  std::vector<Object*>& LivingChildren() const;
  std::vector<Object*>& Siblings() const;
  void Detach();
  void Attach(Object* parent);

  SharedName *name_ = nullptr, *tag_ = nullptr;
  Object *previousNamed_ = nullptr, *nextNamed_ = nullptr;
  Object *previousTagged_ = nullptr, *nextTagged_ = nullptr;
  std::string templateName_;
  Scene* scene_ = nullptr;
  Object* parent_ = nullptr;
  mutable std::vector<Object*> children_;
  mutable bool hasDestroyedChildren_ = false;  // true if `children_` still lists destroyed ones
  std::vector<std::unique_ptr<Component>> components_;
  int layer_ = Layer::Default;
  bool activeSelf_ = true, active_ = false, prototype_ = false, destroyed_ = false;
  int movedCalls_ = 0;  // the number of running components that override OnMoved

  vec3 localPosition_{0}, localScale_{1};
  quat localRotation_ = NoTurn;
  mutable mat4 matrix_{1};
  mutable quat rotation_ = NoTurn;
  // `moved_`: the cached matrix is out of date. `moveReported_`: OnMoved was called since the
  // matrix was last computed.
  mutable bool moved_ = true, moveReported_ = true;
  std::uint32_t moves_ = 0;
};

/// A new, empty, active object. Without a parent it belongs to the boot scene.
Object& CreateObject(std::string_view name, Object* parent = nullptr);
/// Copies an object or a template's prototype with all its descendants. OnCreated has run for the
/// components of the copy's active objects when this returns.
Object& Instantiate(const Object& original, Object* parent = nullptr);
Object& Instantiate(const Object& original, vec3 position, quat rotation, Object* parent = nullptr);

/// Destroys the object. Refs to it read null at once; OnDisabled, OnDestroyed and the freeing
/// follow at the end of the frame. A null argument does nothing.
void Destroy(Object* object);
void Destroy(Component* component);
/// Destroys the object and calls OnDisabled and OnDestroyed at once; its memory is freed at the end
/// of the frame. Don't call it while the object's own code is running.
void DestroyNow(Object* object);

// These functions search all loaded scenes, and find only living, active objects.
Object* FindObject(std::string_view name);
Object* FindTagged(std::string_view tag);
std::vector<Object*> FindAllTagged(std::string_view tag);
template <class T>
T* FindFirst();
template <class T>
std::vector<T*> FindAll();

}  // namespace engine

#include "engine/core/object_search.h"
#include "engine/core/type_make.h"
