/*
 * Builds a Controller from XML text. The root element is parsed and, if it has a "like" attribute,
 * merged into the root of the controller it names, so that a single tree is left to read. A Reader
 * then walks that tree twice: the first pass creates all parameters and named but empty states,
 * the second fills in clips, behaviours and transitions, which refer to them by index or pointer.
 * Most mistakes are reported and the faulty part is left out, while an unparsable text or a
 * missing base yields null.
 */
#include "engine/animation/controller.h"

#include "engine/core/lifecycle.h"
#include "engine/core/log.h"
#include "engine/core/template_reader.h"

namespace engine {

namespace {

using Parameter = Controller::Parameter;

struct ParameterText {
  std::string name, value;
  DESCRIBE(ParameterText, void, name, value)
  REQUIRED(name)
};

// Holds the attributes of a <to> before its names are resolved. A negative `after` means that none
// was given.
struct TransitionText {
  std::string state, when;
  float after = -1, fade = 0;
  DESCRIBE(TransitionText, void, state, when, after, fade)
  REQUIRED(state)
};

class Reader {
 public:
  Reader(Controller& controller, Object& behaviours, ReadContext& from)
      : controller_(controller), behaviours_(behaviours), from_(from) {}

  void Read(const pugi::xml_node& top) {
    // Reads all names first, so that a state can refer to one that is defined later in the file.
    for (const auto& node : top.children()) ReadName(node);
    // ReadName has added one state for each <state> element in document order, so this iterator
    // stays in step with the elements. The vector must not grow from here on, because transitions
    // keep pointers into it.
    auto state = controller_.states.begin();
    for (const auto& node : top.children()) {
      std::string_view kind = node.name();
      if (kind == "state") ReadState(node, *state++);
      if (kind != "any") continue;
      for (const auto& element : node.children())
        if (element.type() == pugi::node_element) ReadTransition(element, controller_.fromAny);
    }
  }

 private:
  void ReadName(const pugi::xml_node& node) {
    if (node.type() != pugi::node_element) return;
    from_.At(node);
    std::string_view kind = node.name();
    if (kind == "state")
      controller_.states.emplace_back().name = node.attribute("name").value();
    else if (kind == "trigger")
      ReadParameter(node, Parameter::Trigger);
    else if (kind == "bool")
      ReadParameter(node, Parameter::Bool);
    else if (kind == "float")
      ReadParameter(node, Parameter::Float);
    else if (kind == "int")
      ReadParameter(node, Parameter::Int);
    else if (kind != "any")
      from_.Problem(Join("unknown element \"", kind, "\""));
  }

  void ReadParameter(const pugi::xml_node& node, Parameter::Kind kind) {
    ParameterText text;
    ReadAttributes(node, text, from_);
    // Every kind is stored as a float: "true" gives 1, "false" or no value gives 0, and "2.5"
    // gives 2.5.
    float value = text.value == "true";
    if (!text.value.empty() && text.value != "true" && text.value != "false" &&
        !ReadNumbers(text.value, &value, 1))
      from_.Problem("value=\"" + text.value + "\" can't be read");
    controller_.parameters.push_back({kind, text.name, value});
  }

  void ReadState(const pugi::xml_node& node, Controller::State& state) {
    ReadAttributes(node, state, from_);
    if (!state.speedBy.empty()) state.speedParameter = FindParameter(state.speedBy);
    for (const auto& element : node.children()) {
      if (element.type() != pugi::node_element) continue;
      std::string_view kind = element.name();
      if (kind == "clip") {
        // A nested clip replaces one named by the attribute, and the last of several wins, so an
        // extending controller's inline clip takes the place of the base's.
        state.clip = Clip::Read(element, from_);
        // An inline clip has no file of its own, so it goes by the state's name.
        state.clip->path = state.name;
      } else if (kind == "to") {
        ReadTransition(element, state.transitions);
      } else {
        ReadBehaviour(element, state);
      }
    }
  }

  void ReadBehaviour(const pugi::xml_node& node, Controller::State& state) {
    from_.At(node);
    const Type* type = Type::Find(node.name());
    // The check for StateBehaviour is what makes the static_cast below valid.
    if (!type || !type->create || !type->Is(Type::Of<StateBehaviour>()))
      return from_.Problem(Join("unknown behaviour \"", node.name(), "\""));
    Component& behaviour = Lifecycle::AddWithoutCallbacks(behaviours_, *type);
    ReadComponent(node, behaviour, from_);
    // The state only borrows the behaviour; the `behaviours_` object owns it.
    state.behaviours.push_back(static_cast<StateBehaviour*>(&behaviour));
  }

  void ReadTransition(const pugi::xml_node& node,
                      std::vector<Controller::Transition>& transitions) {
    from_.At(node);
    if (std::string_view(node.name()) != "to")
      return from_.Problem(Join("unknown element \"", node.name(), "\""));
    TransitionText text;
    ReadRecord(node, text, from_);
    Controller::Transition transition{controller_.FindState(text.state), {}, text.after, text.fade};
    if (!transition.to && !text.state.empty()) from_.Problem("no state \"" + text.state + "\"");
    bool valid = transition.to;
    // &= doesn't short-circuit, so problems in later conditions are reported even after one has
    // failed.
    for (auto condition : SplitList(text.when)) valid &= ReadCondition(condition, transition.when);
    // Without `after`, a plain <to state="Idle"/> gets 1 and waits for the end of the clip, while
    // one with when="walking" gets 0 and doesn't wait. An explicit 0 is kept.
    if (transition.after < 0) transition.after = transition.when.empty() ? 1 : 0;
    if (valid) transitions.push_back(std::move(transition));
  }

  /// Parses a condition: "walking", "not walking", "pace above 2", "pace below 2" or "lives is 3".
  bool ReadCondition(std::string_view text, std::vector<Controller::Condition>& when) {
    using Condition = Controller::Condition;
    constexpr std::pair<std::string_view, Condition::Test> tests[] = {
        {" above ", Condition::Above}, {" below ", Condition::Below}, {" is ", Condition::Is}};
    // A bare name such as "walking" keeps this default and holds while the parameter is not 0;
    // "not walking" turns the test into "is 0". In "pace above 2" the word is found at 4, so the
    // name is "pace" and the number starts at 4 + 7 = 11.
    Condition condition{Condition::IsNot, -1, 0};
    std::string_view name = text;
    for (auto [word, test] : tests) {
      auto at = text.find(word);
      if (at == text.npos) continue;
      name = text.substr(0, at);
      condition.test = test;
      if (!ReadNumbers(text.substr(at + word.size()), &condition.value, 1)) {
        from_.Problem(Join("the condition \"", text, "\" can't be read"));
        return false;
      }
    }
    if (name.starts_with("not ")) {
      name.remove_prefix(4);
      condition.test = Condition::Is;
    }
    condition.parameter = FindParameter(name);
    when.push_back(condition);
    // An unknown parameter leaves -1 in the condition, but the false result makes ReadTransition
    // drop the whole transition.
    return condition.parameter >= 0;
  }

  int FindParameter(std::string_view name) {
    int found = controller_.FindParameter(name);
    if (found < 0) from_.Problem(Join("no parameter \"", name, "\""));
    return found;
  }

  Controller& controller_;
  Object& behaviours_;
  ReadContext& from_;
};

/// Merges a controller into the one that it extends. A state of the same name keeps what the new
/// one doesn't set, such as its transitions.
void Merge(pugi::xml_node base, const pugi::xml_node& own) {
  for (const auto& node : own.children()) {
    auto existing =
        base.find_child_by_attribute(node.name(), "name", node.attribute("name").value());
    // An <any> without a name never matches, so it is appended beside the base's and both are
    // read, the base's first. New states also go to the end, so the base's first state remains the
    // starting one.
    if (!existing) {
      base.append_copy(node);
      continue;
    }
    for (const auto& attribute : node.attributes()) {
      // Removing the old attribute first avoids a duplicate; nothing happens if the base has none.
      existing.remove_attribute(attribute.name());
      existing.append_copy(attribute);
    }
    // Added transitions come after the base's, which are therefore checked first.
    for (const auto& element : node.children()) existing.append_copy(element);
  }
}

}  // namespace

std::shared_ptr<Controller> Controller::FromText(std::string_view text, const std::string& name) {
  ReadContext context(name, text);
  pugi::xml_document document;
  pugi::xml_node node = context.Parse(document);
  if (!node) return nullptr;
  // Declared outside the block because `node` may point into it until reading is done.
  pugi::xml_document baseDocument;
  if (const std::string base = node.attribute("like").value(); !base.empty()) {
    const std::string file = Resources::FileOf(base, Extensions);
    if (file.empty()) {
      context.At(node);
      context.Problem("no resource \"" + base + "\"");
      return nullptr;
    }
    const std::string baseText = Resources::ReadFile(file);
    const pugi::xml_node baseNode = ReadContext(file, baseText).Parse(baseDocument);
    if (!baseNode) return nullptr;
    Merge(baseNode, node);
    node = baseNode;
  }
  auto made = std::make_shared<Controller>();
  Object& behaviours = Lifecycle::NewObject("behaviours", nullptr, true);
  // From here the controller's destructor destroys the object, and with it the behaviours that the
  // states point to.
  made->behaviours_ = behaviours;
  Reader(*made, behaviours, context).Read(node);
  context.LinkAll();
  return made;
}

std::shared_ptr<Controller> Controller::FromFile(const std::string& file) {
  return FromText(Resources::ReadFile(file), file);
}

Controller::~Controller() { Destroy(behaviours_); }

// If names repeat, the first parameter is found. Conditions and `speedParameter` store this index.
int Controller::FindParameter(std::string_view name) const {
  for (std::size_t i = 0; i < parameters.size(); ++i)
    if (parameters[i].name == name) return static_cast<int>(i);
  return -1;
}

const Controller::State* Controller::FindState(std::string_view name) const {
  for (const State& state : states)
    if (state.name == name) return &state;
  return nullptr;
}

}  // namespace engine
