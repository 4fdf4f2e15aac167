/*
 * Holds the object tree and runs the lives of objects and components. An object is built without
 * callbacks, then Activate sets the active flags, calls OnCreated and OnEnabled, and enters the
 * components in the lists that Lifecycle::Call walks; OnStart comes just before the next such
 * walk. Destroying ends references at once, but memory is freed only in RemoveDestroyed, so plain
 * pointers still in use hold until then. Names and tags link their objects in lists for fast
 * searches, and world matrices are computed when they are read. Prototypes stay out of the name
 * lists and the live lists.
 */
#include "engine/core/object.h"

#include <malloc.h>

#include <algorithm>
#include <unordered_map>

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"

namespace engine {

// ---- References -------------------------------------------------------------------------------

namespace {
// Each Referable has a slot, and the slot's generation goes up when its holder ends. A number
// remembered from an earlier holder then no longer matches, even after the slot is used again.
struct Slots {
  std::vector<std::uint32_t> generations, free;
};
Slots& AllSlots() {
  // Never destroyed, because static objects use it until the program ends.
  static Slots& slots = *new Slots;
  return slots;
}
}  // namespace

Referable::Referable() {
  auto& slots = AllSlots();
  if (slots.free.empty()) {
    slot_ = static_cast<std::uint32_t>(slots.generations.size());
    slots.generations.push_back(0);
    // push_back may have moved the array, so the pointer shared by all Referables is fetched
    // again.
    generations_ = slots.generations.data();
  } else {
    slot_ = slots.free.back();
    slots.free.pop_back();
  }
  generation_ = generations_[slot_];
}

Referable::~Referable() {
  EndReferences();
  AllSlots().free.push_back(slot_);
}

void Referable::EndReferences() {
  // Runs at destruction and again in the destructor; the check raises the count only once. The
  // slot itself is free only after the destructor, so no new holder can get it in between.
  if (Alive()) ++generations_[slot_];
}

// ---- Names and tags -----------------------------------------------------------------------------

/// A name or tag, stored once for all objects that have it, with a linked list of those objects.
struct SharedName {
  std::string text;
  Object *first = nullptr, *last = nullptr;
};

namespace {
struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};
using Names = std::unordered_map<std::string, SharedName, TextHash, std::equal_to<>>;
Names names, tags;

// Nothing erases entries, and an unordered_map doesn't move its nodes when it grows, so objects
// can keep the returned pointer for good.
SharedName* Intern(Names& names, std::string_view text) {
  auto found = names.find(text);
  if (found == names.end()) found = names.emplace(text, SharedName{std::string(text)}).first;
  return &found->second;
}

/// Appends an object to the list of those with the name.
template <auto Previous, auto Next>
void Link(SharedName* name, Object* object) {
  object->*Previous = name->last;
  object->*Next = nullptr;
  (name->last ? name->last->*Next : name->first) = object;
  name->last = object;
}
template <auto Previous, auto Next>
void Unlink(SharedName* name, Object* object) {
  (object->*Previous ? object->*Previous->*Next : name->first) = object->*Next;
  (object->*Next ? object->*Next->*Previous : name->last) = object->*Previous;
}
const std::string emptyText;
}  // namespace

const std::string& Object::Name() const { return name_ ? name_->text : emptyText; }
const std::string& Object::Tag() const { return tag_ ? tag_->text : emptyText; }

void Object::SetName(std::string_view name) {
  // Keeps the object's place in the list, which decides which of several objects FindObject
  // returns. Prototypes get a name but are never linked, so no search by name finds them.
  if (name_ && name_->text == name) return;
  if (name_ && !prototype_) Unlink<&Object::previousNamed_, &Object::nextNamed_>(name_, this);
  name_ = Intern(names, name);
  if (!prototype_) Link<&Object::previousNamed_, &Object::nextNamed_>(name_, this);
}

void Object::SetTag(std::string_view tag) {
  if (tag_ && !prototype_) Unlink<&Object::previousTagged_, &Object::nextTagged_>(tag_, this);
  tag_ = tag.empty() ? nullptr : Intern(tags, tag);
  if (tag_ && !prototype_) Link<&Object::previousTagged_, &Object::nextTagged_>(tag_, this);
}

/// Finds the objects that have a name or tag.
struct NameIndex {
  /// Calls `visit` for each active object with the name or tag `text`, until `visit` returns true.
  template <class Visit>
  static void Walk(const Names& names, std::string_view text, Object* Object::*next,
                   const Visit& visit) {
    auto found = names.find(text);
    if (found == names.end()) return;
    // The next link is read after the visit, so the visitor must not rename or free the object.
    // Destroyed objects stay in the list until they are freed, hence the Alive check.
    for (Object* object = found->second.first; object; object = object->*next)
      if (object->Alive() && object->Active() && visit(object)) return;
  }
  static constexpr auto Named = &Object::nextNamed_, Tagged = &Object::nextTagged_;
};

Object* FindObject(std::string_view name) {
  Object* found = nullptr;
  NameIndex::Walk(names, name, NameIndex::Named,
                  [&](Object* object) { return (found = object) != nullptr; });
  return found;
}

Object* FindTagged(std::string_view tag) {
  Object* found = nullptr;
  NameIndex::Walk(tags, tag, NameIndex::Tagged,
                  [&](Object* object) { return (found = object) != nullptr; });
  return found;
}

std::vector<Object*> FindAllTagged(std::string_view tag) {
  std::vector<Object*> all;
  NameIndex::Walk(tags, tag, NameIndex::Tagged, [&](Object* object) {
    all.push_back(object);
    return false;
  });
  return all;
}

// ---- The tree -----------------------------------------------------------------------------------

namespace {
/// Removes the destroyed objects from the list, if `anyDestroyed` says that there are some.
std::vector<Object*>& Living(std::vector<Object*>& objects, bool& anyDestroyed) {
  // Swept late, so that destroying 1000 children of one object costs one pass over the list at its
  // next use, not 1000.
  if (anyDestroyed) std::erase_if(objects, [](Object* o) { return !o->Alive(); });
  anyDestroyed = false;
  return objects;
}
}  // namespace

const std::vector<Object*>& Scene::Roots() const { return Living(roots_, lostRoots_); }

std::vector<Object*>& Object::LivingChildren() const {
  // OnDisabled and OnDestroyed still see the children that were destroyed with their object.
  return Alive() ? Living(children_, hasDestroyedChildren_) : children_;
}

// Needs a parent or a scene. Only a top object has a scene, and a prototype at the top has
// neither, which is why Detach and Attach check first.
std::vector<Object*>& Object::Siblings() const {
  return parent_ ? parent_->LivingChildren() : Living(scene_->roots_, scene_->lostRoots_);
}

void Object::Detach() {
  if (parent_ || scene_) std::erase(Siblings(), this);
}

void Object::Attach(Object* parent) {
  parent_ = parent;
  if (parent || scene_) Siblings().push_back(this);
}

Object& Object::Root() {
  Object* top = this;
  while (top->parent_) top = top->parent_;
  return *top;
}

Scene& Object::GetScene() const {
  const Object* top = this;
  while (top->parent_) top = top->parent_;
  return *top->scene_;
}

void Object::MoveToScene(Scene& scene) {
  if (parent_) SetParent(nullptr);
  // Needs the old scene_ to find the list that holds the object, so the new one is set afterwards.
  Detach();
  scene_ = &scene;
  Attach(nullptr);
}

bool Object::IsInside(const Object& ancestor) const {
  for (const Object* object = this; object; object = object->parent_)
    if (object == &ancestor) return true;
  return false;
}

void Object::SetParent(Object* parent, Placement placement) {
  if (parent == parent_) return;
  if (parent && (parent->IsInside(*this) || !parent->Alive())) {
    Log::Error("\"", Name(), "\" can't be moved below \"", parent->Name(), "\"");
    return;
  }
  // Read before the parent changes, because world values depend on it. GetScene also has to climb
  // the old chain: an object taken out of its parent stays in the same scene.
  vec3 position = Position(), scale = Scale();
  quat rotation = Rotation();
  Scene* scene = parent ? nullptr : &GetScene();
  Detach();
  scene_ = scene;
  Attach(parent);
  MarkMoved();
  if (placement == Placement::KeepWorld) {
    SetPosition(position);
    SetRotation(rotation);
    // Divides the parent's scale out: a world scale of 2 below a parent of scale 4 becomes 0.5.
    // Where the parent's scale is 0 nothing can be divided, and the local scale stays.
    vec3 outer = parent ? parent->Scale() : vec3(1);
    for (int i = 0; i < 3; ++i)
      if (outer[i] != 0) localScale_[i] = scale[i] / outer[i];
  }
  if (prototype_) return;
  // The move may take the object below an inactive parent or out of one. activeSelf_ keeps its own
  // switch and active_ the combined result, so callbacks run only if that result changes.
  bool active = activeSelf_ && (!parent || parent->active_);
  if (active == active_) return;
  if (active) {
    Object* roots[] = {this};
    Lifecycle::Activate(roots);
  } else {
    Lifecycle::SetActiveFlags(*this, false);
    Lifecycle::Disable(*this);
  }
}

int Object::SiblingIndex() const {
  auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  std::erase(siblings, this);
  // The index counts without the object itself, so among four siblings 99 becomes 3, the last
  // place, and -1 becomes 0.
  index = std::clamp(index, 0, static_cast<int>(siblings.size()));
  siblings.insert(siblings.begin() + index, this);
}

// Direct children are tried first, then the whole path again inside each child. Since the rest of
// a path is searched in the same way, "A/B" also finds a B that is deeper below A. Inactive
// objects are found, too.
Object* Object::Find(std::string_view path) const {
  if (path.empty()) return nullptr;
  auto end = std::min(path.find('/'), path.size());
  std::string_view first = path.substr(0, end);
  for (Object* child : LivingChildren())
    if (child->Name() == first) {
      if (end == path.size()) return child;
      if (Object* found = child->Find(path.substr(end + 1))) return found;
    }
  for (Object* child : LivingChildren())
    if (Object* found = child->Find(path)) return found;
  return nullptr;
}

void Object::SetLayerOfTree(int layer) {
  layer_ = layer;
  for (Object* child : LivingChildren()) child->SetLayerOfTree(layer);
}

bool Object::Send(std::string_view operation, std::string_view argument) {
  bool found = false;
  // The size is read again in each round, because an operation may add components; these get the
  // call, too. Destroyed ones stay in the list until RemoveDestroyed, so the reference holds.
  for (std::size_t i = 0; i < components_.size(); ++i) {
    Component& component = *components_[i];
    const Operation* known = component.GetType().FindOperation(operation);
    if (!known || !component.Alive()) continue;
    found = true;
    Guarded([&] { known->call(component, argument); }, component.GetType().fullName.c_str());
  }
  return found;
}

// ---- Transform ----------------------------------------------------------------------------------

void Object::MarkMoved() {
  if (moveReported_) return;  // this object and its descendants are marked already
  // moved_ says that the matrix is out of date, moveReported_ that OnMoved has been told. Reading
  // the matrix clears both, so three moves without a read in between call OnMoved once. Children
  // are marked with their parent, so an object whose matrix is current has current ones above it.
  moved_ = moveReported_ = true;
  if (movedCalls_)
    for (const auto& component : components_)
      if (component->running_ && component->GetType().hooks & Type::Moved) component->OnMoved();
  for (Object* child : children_) child->MarkMoved();
}

void Object::MarkShown() {
  if (moved_) return;
  // moveReported_ stays as it is, so a real move later still reaches OnMoved.
  moved_ = true;
  for (Object* child : children_) child->MarkShown();
}

void Lifecycle::Show(Object& object, vec3 localPosition, quat localRotation) {
  object.localPosition_ = localPosition;
  object.localRotation_ = localRotation;
  object.MarkShown();
}

void Object::SetLocalPosition(vec3 position) {
  ++moves_;
  localPosition_ = position;
  MarkMoved();
}
void Object::SetLocalRotation(quat rotation) {
  localRotation_ = glm::normalize(rotation);
  MarkMoved();
}
void Object::SetLocalScale(vec3 scale) {
  localScale_ = scale;
  MarkMoved();
}

const mat4& Object::Matrix() const {
  if (!moved_) return matrix_;
  mat4 own = glm::mat4_cast(localRotation_);
  for (int i = 0; i < 3; ++i) own[i] *= localScale_[i];
  own[3] = vec4(localPosition_, 1);
  matrix_ = parent_ ? parent_->Matrix() * own : own;
  // Relies on the line above, whose call of Matrix has just brought the parent's rotation_ up to
  // date.
  rotation_ = parent_ ? parent_->rotation_ * localRotation_ : localRotation_;
  moved_ = moveReported_ = false;
  return matrix_;
}

vec3 Object::Position() const { return vec3(Matrix()[3]); }
quat Object::Rotation() const {
  Matrix();
  return rotation_;
}
vec3 Object::Scale() const { return parent_ ? parent_->Scale() * localScale_ : localScale_; }
vec3 Object::ToLocal(vec3 point) const { return vec3(glm::inverse(Matrix()) * vec4(point, 1)); }

void Object::SetPosition(vec3 position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}
void Object::SetRotation(quat rotation) {
  SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation);
}
void Object::LookAt(vec3 point, vec3 up) {
  vec3 direction = point - Position();
  if (glm::length(direction) > 1e-5f) SetRotation(LookRotation(direction, up));
}

// ---- Creation and callbacks ---------------------------------------------------------------------

namespace {
std::vector<Object*> destroyedObjects;
std::vector<Component*> destroyedComponents;
// References, not pointers: a component may be freed before its start, and then the entry reads as
// null.
std::vector<Ref<Component>> componentsToStart;

// Entries are blanked instead of erased, because a callback may disable components while Call
// walks the list by index.
struct CallList {
  std::vector<Component*> entries;  // null where a component was removed
  bool gaps = false;
};
/// For each callback in Type::Hook, the running components that have such a function.
CallList calls[4];

template <class Call>
void Guard(Component& component, const Call& call) {
  Guarded(call, component.GetType().fullName.c_str());
}
}  // namespace

Component::~Component() {
  StopRoutines();
  // UINT32_MAX marks the components of prototypes and detached copies, which never were in the
  // live list.
  if (!type_ || liveIndex_ == UINT32_MAX) return;
  auto& live = type_->live_;
  // The last component takes the freed place and learns its new index, so removal needs no search.
  // The order of the list changes.
  live[liveIndex_] = live.back();
  live[liveIndex_]->liveIndex_ = liveIndex_;
  live.pop_back();
}

namespace {
int removedObjects = 0;  // the number of objects removed in this frame

/// Returns freed memory to the system after a frame that removed very many objects, such as a whole
/// landscape or menu. That is too slow to be done in every frame.
void TrimMemory() {
  constexpr int MinObjects = 300;
  if (removedObjects >= MinObjects) malloc_trim(0);
  removedObjects = 0;
}
}  // namespace

Object::~Object() {
  ++removedObjects;
  components_.clear();
  for (Object* child : children_) delete child;
  // Prototypes were never linked, and unlinking one would cut the list of the others.
  if (prototype_) return;
  if (name_) Unlink<&Object::previousNamed_, &Object::nextNamed_>(name_, this);
  if (tag_) Unlink<&Object::previousTagged_, &Object::nextTagged_>(tag_, this);
}

Object& Lifecycle::NewObject(std::string_view name, Object* parent, bool prototype) {
  auto* object = new Object(prototype);
  object->SetName(name);
  if (!parent && !prototype) object->scene_ = &Scenes::Boot();
  object->Attach(parent);
  return *object;
}

Component& Lifecycle::AddWithoutCallbacks(Object& object, const Type& type) {
  if (!type.create) throw std::logic_error(type.fullName + " is abstract and can't be added");
  auto component = type.create();
  component->owner_ = &object;
  component->type_ = &type;
  component->liveIndex_ = UINT32_MAX;
  if (!object.prototype_) {
    component->liveIndex_ = static_cast<std::uint32_t>(type.live_.size());
    type.live_.push_back(component.get());
  }
  return *object.components_.emplace_back(std::move(component));
}

std::unique_ptr<Component> Lifecycle::CopyDetached(const Component& original, Object& owner) {
  auto copy = original.GetType().create();
  copy->owner_ = &owner;
  copy->type_ = &original.GetType();
  copy->liveIndex_ = UINT32_MAX;
  for (const Field& field : copy->GetType().fields) field.copy(*copy, field.at(original));
  return copy;
}

Component& Object::Add(const Type& type) {
  Component& added = Lifecycle::AddWithoutCallbacks(*this, type);
  if (active_) {
    Lifecycle::Create(added);
    // OnCreated may have disabled or destroyed the component.
    if (added.enabled_ && added.Alive()) Lifecycle::SetRunning(added, true);
  }
  return added;
}

Object& CreateObject(std::string_view name, Object* parent) {
  Object& object = Lifecycle::NewObject(name, parent, parent && parent->IsPrototype());
  Object* roots[] = {&object};
  if (!object.IsPrototype()) Lifecycle::Activate(roots);
  return object;
}

Object& Lifecycle::Copy(const Object& original, Object* parent, bool prototype) {
  // Static buffers, so one Copy must not start inside another. OnCreated, which may well copy
  // objects, runs only later, in Activate.
  static CopyMap copies;
  static std::vector<std::pair<const Component*, Component*>> components;
  copies.Clear();
  components.clear();
  Object& top = NewObject(original.Name(), parent, prototype);
  CopyTree(original, top, copies, components);
  // Fields are copied only once the whole tree exists, because one may refer to a component that
  // CopyTree creates late. So relink gets a complete map from originals to copies.
  for (auto& [from, to] : components) {
    to->enabled_ = from->enabled_;
    for (const Field& field : to->GetType().fields) {
      field.copy(*to, field.at(*from));
      if (field.relink) field.relink(*to, copies);
    }
  }
  // A copy belongs to the template that it was copied from directly, even if that is itself a copy
  // of another template.
  if (original.prototype_ || top.templateName_.empty()) top.templateName_ = original.Name();
  return top;
}

void Lifecycle::CopyTree(const Object& from, Object& to, CopyMap& copies,
                         std::vector<std::pair<const Component*, Component*>>& components) {
  copies.Add(from, to);
  if (from.tag_) to.SetTag(from.Tag());
  to.layer_ = from.layer_;
  to.activeSelf_ = from.activeSelf_;
  to.localPosition_ = from.localPosition_;
  to.localRotation_ = from.localRotation_;
  to.localScale_ = from.localScale_;
  to.templateName_ = from.templateName_;
  for (const auto& component : from.components_) {
    if (!component->Alive()) continue;
    Component& copy = AddWithoutCallbacks(to, component->GetType());
    copies.Add(*component, copy);
    components.emplace_back(component.get(), &copy);
  }
  for (Object* child : from.LivingChildren())
    CopyTree(*child, NewObject(child->Name(), &to, to.prototype_), copies, components);
}

Object& Instantiate(const Object& original, Object* parent) {
  Object& copy = Lifecycle::Copy(original, parent, false);
  Object* roots[] = {&copy};
  Lifecycle::Activate(roots);
  return copy;
}

Object& Instantiate(const Object& original, vec3 position, quat rotation, Object* parent) {
  Object& copy = Lifecycle::Copy(original, parent, false);
  // Placed before Activate, so that OnCreated already sees the final position.
  copy.SetPosition(position);
  copy.SetRotation(rotation);
  Object* roots[] = {&copy};
  Lifecycle::Activate(roots);
  return copy;
}

void Lifecycle::Activate(std::span<Object* const> roots) {
  auto shouldBeActive = [](Object* root) {
    return root->Alive() && root->activeSelf_ && (!root->parent_ || root->parent_->active_);
  };
  // Three passes over all roots: first the flags, then every OnCreated, then every OnEnabled. So
  // an OnCreated can already find the other active objects of the group, and an OnEnabled meets
  // components whose OnCreated has run.
  for (Object* root : roots)
    if (shouldBeActive(root)) SetActiveFlags(*root, true);
  for (Object* root : roots) Create(*root);
  for (Object* root : roots) Enable(*root);
}

void Lifecycle::SetActiveFlags(Object& object, bool active) {
  object.active_ = active;
  for (Object* child : object.LivingChildren())
    if (child->activeSelf_) SetActiveFlags(*child, active);
}

void Lifecycle::Create(Component& component) {
  if (component.created_) return;
  // Set before the call, so nested activation can't call it twice; an OnCreated that throws isn't
  // repeated either.
  component.created_ = true;
  Guard(component, [&] { component.OnCreated(); });
}

void Lifecycle::Create(Object& object) {
  if (!object.active_ || !object.Alive()) return;
  for (std::size_t i = 0; i < object.components_.size(); ++i) Create(*object.components_[i]);
  for (std::size_t i = 0; i < object.children_.size(); ++i) Create(*object.children_[i]);
}

void Lifecycle::Enable(Object& object) {
  if (!object.active_ || !object.Alive()) return;
  // An OnEnabled may switch the object off, and then the remaining components must not be enabled.
  for (std::size_t i = 0; i < object.components_.size() && object.active_; ++i) {
    Component& component = *object.components_[i];
    Create(component);
    if (component.enabled_ && component.Alive()) SetRunning(component, true);
  }
  for (std::size_t i = 0; i < object.children_.size(); ++i) Enable(*object.children_[i]);
}

// Expects SetActiveFlags to have run, as it goes down only into children that are inactive.
// Routines are stopped here, whereas SetEnabled(false) doesn't stop them.
void Lifecycle::Disable(Object& object) {
  for (std::size_t i = 0; i < object.components_.size(); ++i) {
    SetRunning(*object.components_[i], false);
    object.components_[i]->StopRoutines();
  }
  for (std::size_t i = 0; i < object.children_.size(); ++i)
    if (!object.children_[i]->active_) Disable(*object.children_[i]);
}

void Lifecycle::SetRunning(Component& component, bool running) {
  if (component.running_ == running) return;
  // Changed before the callback, so a call from inside OnEnabled or OnDisabled sees the new state.
  component.running_ = running;
  if (component.GetType().hooks & Type::Moved) component.owner_->movedCalls_ += running ? 1 : -1;
  for (int i = 0; i < 4; ++i) {
    if (!(component.GetType().hooks & 1u << i)) continue;
    auto& list = calls[i];
    if (running) {
      component.callIndex_[i] = static_cast<std::int32_t>(list.entries.size());
      list.entries.push_back(&component);
    } else {
      list.entries[component.callIndex_[i]] = nullptr;
      list.gaps = true;
    }
  }
  Guard(component, [&] { running ? component.OnEnabled() : component.OnDisabled(); });
  // OnEnabled may have disabled the component again. One that is switched off and on before its
  // start is queued twice, and StartNew skips the second entry.
  if (running && component.running_ && !component.started_) componentsToStart.push_back(component);
}

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  if (owner_->Active() && created_ && Alive()) Lifecycle::SetRunning(*this, enabled);
}

void Object::SetActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  if (prototype_ || !Alive() || (parent_ && !parent_->active_)) return;
  if (active) {
    Object* roots[] = {this};
    Lifecycle::Activate(roots);
  } else {
    Lifecycle::SetActiveFlags(*this, false);
    Lifecycle::Disable(*this);
  }
}

void Lifecycle::StartNew() {
  for (std::size_t i = 0; i < componentsToStart.size(); ++i) {
    Component* component = componentsToStart[i];
    if (!component || !component->running_ || component->started_) continue;
    component->started_ = true;
    Guard(*component, [&] { component->OnStart(); });
  }
  componentsToStart.clear();
}

void Lifecycle::Call(Type::Hook hook) {
  // Comes before each of the four kinds of callback, so no component gets one of them before its
  // OnStart.
  StartNew();
  int index = hook == Type::PhysicsStep ? 0
              : hook == Type::Frame     ? 1
              : hook == Type::LateFrame ? 2
                                        : 3;
  CallList& list = calls[index];
  // The count is fixed at the start, so components enabled during the walk wait for the next one.
  for (std::size_t i = 0, count = list.entries.size(); i < count; ++i) {
    Component* component = list.entries[i];
    if (!component || !component->started_ || !component->Alive()) continue;
    Guard(*component, [&] {
      switch (hook) {
        case Type::PhysicsStep:
          return component->OnPhysicsStep();
        case Type::Frame:
          return component->OnFrame();
        case Type::LateFrame:
          return component->OnLateFrame();
        case Type::Gui:
          return component->OnGui();
      }
    });
  }
  if (!list.gaps) return;
  list.gaps = false;
  // From A, null, C remain A and C, and C's index goes from 2 to 1, so that SetRunning blanks the
  // right entry later.
  std::erase(list.entries, nullptr);
  for (std::size_t i = 0; i < list.entries.size(); ++i)
    list.entries[i]->callIndex_[index] = static_cast<std::int32_t>(i);
}

// ---- Destruction --------------------------------------------------------------------------------

void Lifecycle::MarkDestroyed(Component& component) {
  component.destroyed_ = true;
  component.EndReferences();
  component.StopRoutines();
}

void Lifecycle::MarkDestroyed(Object& object) {
  object.destroyed_ = true;
  for (auto& component : object.components_) MarkDestroyed(*component);
  // Must run before EndReferences: while the object is alive, LivingChildren first drops the
  // children that were destroyed earlier. They have their own entries in destroyedObjects and
  // would otherwise be deleted twice, there and by the destructor of their parent.
  for (Object* child : object.LivingChildren()) MarkDestroyed(*child);
  object.EndReferences();
}

void Lifecycle::Destroy(Object& object) {
  if (object.parent_)
    object.parent_->hasDestroyedChildren_ = true;
  else if (object.scene_)
    object.scene_->lostRoots_ = true;
  MarkDestroyed(object);
  destroyedObjects.push_back(&object);
}

void Lifecycle::Destroy(Component& component) {
  MarkDestroyed(component);
  destroyedComponents.push_back(&component);
}

void Destroy(Object* object) {
  if (object && object->Alive()) Lifecycle::Destroy(*object);
}
void Destroy(Component* component) {
  if (component && component->Alive()) Lifecycle::Destroy(*component);
}
void DestroyNow(Object* object) {
  if (!object || !object->Alive()) return;
  Lifecycle::Destroy(*object);
  // Runs the callbacks now, but the memory stays until RemoveDestroyed. As TearDown clears
  // created_, OnDestroyed doesn't run again there.
  if (!object->IsPrototype()) Lifecycle::TearDown(*object);
}

void Lifecycle::TearDown(Object& object) {
  // Disable skips active children, so the flags are cleared first. The whole tree gets its
  // OnDisabled calls before the first OnDestroyed.
  SetActiveFlags(object, false);
  Disable(object);
  object.Walk(Search::All, [](const Object& node) {
    for (const auto& component : node.components_)
      if (component->created_) {
        component->created_ = false;
        Guard(*component, [&] { component->OnDestroyed(); });
      }
    return false;
  });
}

void Lifecycle::RemoveDestroyed() {
  static std::vector<Object*> objects;
  static std::vector<Component*> components;
  // Callbacks may destroy more, which lands in the emptied global lists and is handled in the next
  // round. A callback must not call this function, because the lists in use are static.
  while (!destroyedObjects.empty() || !destroyedComponents.empty()) {
    objects.swap(destroyedObjects);
    components.swap(destroyedComponents);
    for (Component* component : components) {
      SetRunning(*component, false);
      if (std::exchange(component->created_, false))
        Guard(*component, [&] { component->OnDestroyed(); });
    }
    for (Object* object : objects)
      if (!object->prototype_) TearDown(*object);
    // Freeing starts only when all callbacks of the round are done, so they can still reach each
    // other's objects.
    for (Component* component : components)
      std::erase_if(component->owner_->components_,
                    [&](const auto& c) { return c.get() == component; });
    for (Object* object : objects) Free(*object);
    objects.clear();
    components.clear();
  }
  TrimMemory();
}

// The list is swept before the delete, because Living asks each object in it whether it is alive.
void Lifecycle::Free(Object& object) {
  if (object.parent_)
    object.parent_->LivingChildren();  // removes the destroyed object from the list
  else if (object.scene_)
    object.scene_->Roots();
  delete &object;
}

// ---- Searches -----------------------------------------------------------------------------------

int detail::NextRole() {
  static int count = 0;
  return count++;
}
const std::vector<Component*>& detail::LiveOf(const Type& type) { return Lifecycle::LiveOf(type); }

}  // namespace engine
