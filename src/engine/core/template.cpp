/*
 * Builds object trees from XML. ReadObject makes a new object or a copy of a template, and
 * ReadInto applies the element to it, calling ReadObject again for new children and ReadComponent
 * for components. FolderReader joins the objects of several files into trees, for scenes and for
 * templates that are folders. References are completed after reading: first LinkAll, then
 * BindFields, which also reports required fields that are still empty. Bad input is mostly counted
 * as a problem in the ReadContext, and reading goes on.
 */
#include "engine/core/template.h"

#include <algorithm>
#include <set>

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/template_reader.h"

namespace engine {

namespace {

/// Applies an attribute of an <object> element, such as its position. Returns false if there is no
/// such attribute.
bool ReadObjectAttribute(Object& object, std::string_view name, std::string_view text,
                         ReadContext& from) {
  // The setter runs whatever ReadAttribute made of the text, so `value` starts with a usable
  // default.
  auto read = [&]<class T>(T value, auto set) {
    ReadAttribute(name, text, value, from);
    set(value);
  };
  // These are accepted without effect here: ReadObject handles the name and template, and
  // FolderReader the order and parent.
  if (name == "name" || name == "template" || name == "order" || name == "parent") return true;
  if (name == "tag") return object.SetTag(text), true;
  if (name == "active")
    return read(true, [&](bool on) { Lifecycle::SetActiveSelf(object, on); }), true;
  if (name == "position") return read(vec3(0), [&](vec3 v) { object.SetLocalPosition(v); }), true;
  if (name == "rotation") return read(vec3(0), [&](vec3 v) { object.SetLocalAngles(v); }), true;
  if (name == "scale") {
    // Text that is a single number scales all axes alike: "2" gives (2, 2, 2).
    double uniform;
    if (ReadNumber(text, uniform))
      return object.SetLocalScale(vec3(static_cast<float>(uniform))), true;
    return read(vec3(1), [&](vec3 v) { object.SetLocalScale(v); }), true;
  }
  if (name == "layer") {
    int layer = Layer::Find(text);
    if (layer < 0) from.Problem("unknown layer \"" + std::string(text) + "\"");
    // Find gives a negative number for an unknown layer; the object is then put in layer 0 after
    // the problem is reported.
    return object.SetLayerOfTree(std::max(layer, 0)), true;
  }
  return false;
}

/// Applies an <object> element to an object that may be a copy of a template already.
void ReadInto(const pugi::xml_node& node, Object& object, ReadContext& from) {
  from.At(node);
  // Attributes come before children, so that a new child can take over the layer set here.
  for (const auto& attribute : node.attributes())
    if (!ReadObjectAttribute(object, attribute.name(), attribute.value(), from))
      from.Problem(std::string("an object has no field \"") + attribute.name() + "\"");

  std::set<Component*> written;
  // Both lists are taken before anything is added, so elements can only match what came from a
  // template, never what an earlier sibling element added.
  auto inherited = object.GetAll<Component>();
  auto inheritedChildren = object.Children();
  for (const auto& element : node.children()) {
    if (element.type() != pugi::node_element) continue;
    std::string_view name = element.name();
    if (name == "object") {
      auto child = std::find_if(
          inheritedChildren.begin(), inheritedChildren.end(), [&](Object* inheritedChild) {
            return inheritedChild->Name() == element.attribute("name").value();
          });
      // An element without a `template` changes the inherited child of its name. One with a
      // `template` adds a child, even if the name is taken.
      if (child == inheritedChildren.end() || element.attribute("template")) {
        ReadObject(element, &object, object.IsPrototype(), from);
      } else {
        ReadInto(element, **child, from);
        inheritedChildren.erase(child);  // a second element with this name adds a new child
      }
      continue;
    }
    from.At(element);
    const Type* type = Type::Find(name);
    if (!type || !type->create) {
      from.Problem("unknown component \"" + std::string(name) + "\"");
      continue;
    }
    // Elements of one type are matched to inherited components in order. If the template has two
    // of a type, the first element changes the first, the second changes the second, and a third
    // adds another. The type must be exactly the same, so a derived class doesn't match.
    Component* component = nullptr;
    for (Component* candidate : inherited)
      if (!component && &candidate->GetType() == type && !written.contains(candidate))
        component = candidate;
    if (!component) component = &Lifecycle::AddWithoutCallbacks(object, *type);
    written.insert(component);
    ReadComponent(element, *component, from);
  }
}

}  // namespace

// Attributes set single fields, and child elements fill fields of records, which need a
// `readElement`. An unknown name is reported, and the remaining ones are still read.
void ReadComponent(const pugi::xml_node& node, Component& component, ReadContext& from) {
  const Type& type = component.GetType();
  from.owner = &component.Owner();
  for (const auto& attribute : node.attributes()) {
    from.At(node);
    // Tested before the type's own fields. pugixml's as_bool looks at the first character only: 1,
    // t, T, y and Y mean true, and other text means false without a problem.
    if (std::string_view(attribute.name()) == "enabled")
      component.SetEnabled(attribute.as_bool());
    else if (const Field* field = type.FindField(attribute.name()))
      field->read(component, attribute.value(), from);
    else
      from.Problem(type.shortName + " has no field \"" + attribute.name() + "\"");
  }
  for (const auto& element : node.children()) {
    if (element.type() != pugi::node_element) continue;
    const Field* field = type.FindField(element.name());
    from.At(element);
    if (field && field->readElement)
      field->readElement(component, element, from);
    else
      from.Problem(type.shortName + " has no field of records \"" + element.name() + "\"");
  }
}

Object& ReadObject(const pugi::xml_node& node, Object* parent, bool prototype, ReadContext& from) {
  from.At(node);
  std::string_view name = node.attribute("name").value(), base = node.attribute("template").value();
  std::shared_ptr<Template> original;
  if (!base.empty()) {
    original = Load<Template>(base);
    // Without its template the object is still made, as a plain one, so that problems further down
    // in the element are found too.
    if (!original) from.Problem("no template \"" + std::string(base) + "\"");
  }
  Object& object = original ? Lifecycle::Copy(original->Prototype(), parent, prototype)
                            : Lifecycle::NewObject(name, parent, prototype);
  // Only a plain new object takes its parent's layer. A copy is left as Copy made it, and a
  // `layer` attribute in the element can still change either.
  if (!original && parent) object.SetLayer(parent->Layer());
  // A copy without a name in its element isn't renamed.
  if (!name.empty()) object.SetName(name);
  ReadInto(node, object, from);
  return object;
}

// Fills empty reference fields by name: an empty reference field `lid` is bound to what the
// component's object finds as "lid". It runs after LinkAll, so that references set by then are
// left alone, and only what is still empty after binding is reported as missing.
void BindFields(Object& tree, ReadContext& from) {
  for (Component* component : tree.GetAllInChildren<Component>(Search::All))
    for (const Field& field : component->GetType().fields) {
      if (!field.empty(*component)) continue;
      if (field.isReference)
        if (Object* child = component->Owner().Find(field.name)) field.bind(*component, *child);
      if (field.required && field.empty(*component))
        from.Problem(Join("the required field \"", field.name, "\" of ",
                          component->GetType().shortName, " on \"", component->Owner().Name(),
                          "\" is empty"));
    }
}

FolderReader::FolderReader(std::string_view folder, bool prototypes) {
  struct Entry {
    pugi::xml_node node;
    Object* object;
    ReadContext* context;
  };
  std::vector<Entry> entries;
  // The nodes in `entries` point into these documents, so the documents must live until the end of
  // the constructor, and the deque doesn't move them as it grows.
  std::deque<pugi::xml_document> documents;
  for (const auto& [path, file] : Resources::List(folder, Template::Extensions)) {
    const std::string& source = sources_.emplace_back(Resources::ReadFile(file));
    ReadContext& context = contexts_.emplace_back(file, source);
    // A file that can't be parsed gives a null node, which has no children, so it adds no objects.
    for (const auto& node : context.Parse(documents.emplace_back()).children("object"))
      entries.push_back({node, &ReadObject(node, nullptr, prototypes, context), &context});
  }
  // A missing `order` counts as 0, and equal ones keep the order of reading: 2, none, 1 becomes
  // none, 1, 2. The objects exist already; this decides the order in which they become roots or
  // get their parent.
  std::ranges::stable_sort(
      entries, {}, [](const Entry& entry) { return entry.node.attribute("order").as_double(); });

  // Splits at the first slash: for "Car/Wheel/Bolt" it takes the first entry named "Car" and asks
  // it for "Wheel/Bolt". If that fails the result is null, and later entries named "Car" aren't
  // tried.
  auto find = [&](std::string_view path) -> Object* {
    auto end = std::min(path.find('/'), path.size());
    for (const Entry& entry : entries)
      if (entry.object->Name() == path.substr(0, end))
        return end == path.size() ? entry.object : entry.object->Find(path.substr(end + 1));
    return nullptr;
  };
  // All files have been read by now, so a parent may be in any of them, whatever its order.
  for (const Entry& entry : entries) {
    std::string_view parent = entry.node.attribute("parent").value();
    if (parent.empty()) {
      roots_.push_back(entry.object);
    } else if (Object* found = find(parent)) {
      // KeepLocal, because the position in the file is meant relative to the parent.
      entry.object->SetParent(found, Placement::KeepLocal);
    } else {
      entry.context->At(entry.node);
      entry.context->Problem("no object \"" + std::string(parent) + "\" in the folder's files");
      Destroy(entry.object);
    }
  }
}

int FolderReader::Link() {
  for (auto& context : contexts_) context.LinkAll();
  // Fields left empty are all counted in the first context, whichever file they come from. If
  // there is a root, there is at least one context.
  for (Object* root : roots_) BindFields(*root, contexts_.front());
  int problems = 0;
  // Counted last, to include what linking and binding reported.
  for (const auto& context : contexts_) problems += context.Problems();
  return problems;
}

// Returns null if the text can't be parsed or its top element isn't an <object>. Lesser problems
// don't prevent the template; they are counted in problems_.
std::shared_ptr<Template> Template::FromText(std::string_view text, const std::string& name) {
  ReadContext context(name, text);
  pugi::xml_document document;
  pugi::xml_node node = context.Parse(document);
  if (!node) return nullptr;
  if (std::string_view(node.name()) != "object") {
    context.Problem("no <object> in it");
    return nullptr;
  }
  auto made = std::make_shared<Template>();
  Object& prototype = ReadObject(node, nullptr, true, context);
  made->prototype_ = prototype;
  context.LinkAll();
  // Sets the place for the problems of BindFields, which has no XML node of its own.
  context.At(node);
  BindFields(prototype, context);
  made->problems_ = context.Problems();
  return made;
}

std::shared_ptr<Template> Template::FromFile(const std::string& file) {
  return FromText(Resources::ReadFile(file), file);
}

// Load falls back to this when no file has the path itself. The first root in order becomes the
// prototype; with three roots, the other two are logged, destroyed and counted as two problems.
std::shared_ptr<Template> Template::FromFolder(std::string_view path) {
  FolderReader reader(path, true);
  if (reader.Roots().empty()) return nullptr;
  auto made = std::make_shared<Template>();
  made->prototype_ = *reader.Roots().front();
  // Must come before the loop, since it overwrites the count that the loop adds to.
  made->problems_ = reader.Link();
  for (std::size_t i = 1; i < reader.Roots().size(); ++i) {
    Log::Error("The template ", path, " has more than one object without a parent: \"",
               reader.Roots()[i]->Name(), "\"");
    ++made->problems_;
    Destroy(reader.Roots()[i]);
  }
  return made;
}

// The prototype lives as long as its template, so whoever copies from it must hold the template
// meanwhile.
Template::~Template() { Destroy(prototype_); }

Object& Instantiate(const Template& original, Object* parent) {
  return Instantiate(original.Prototype(), parent);
}

Object* Instantiate(std::string_view path, Object* parent) {
  // This pointer keeps the template alive during the copying. Load also caches it, so further
  // calls needn't read the file again until the cache lets it go.
  auto original = Load<Template>(path);
  if (!original) {
    Log::Error("There is no template \"", path, "\"");
    return nullptr;
  }
  return &Instantiate(original->Prototype(), parent);
}

}  // namespace engine
