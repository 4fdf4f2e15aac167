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

struct WayText {
  std::string state, when;
  float after = -1, fade = 0;
  DESCRIBE(WayText, void, state, when, after, fade)
  REQUIRED(state)
};

class Reader {
 public:
  Reader(Controller& controller, Object& behaviours, ReadContext& from)
      : controller_(controller), behaviours_(behaviours), from_(from) {}

  void Read(const pugi::xml_node& top) {
    // Names first, so that each can be used before its own line.
    for (const auto& node : top.children()) ReadName(node);
    auto state = controller_.states.begin();
    for (const auto& node : top.children()) {
      std::string_view kind = node.name();
      if (kind == "state") ReadState(node, *state++);
      if (kind != "any") continue;
      for (const auto& element : node.children())
        if (element.type() == pugi::node_element) ReadWay(element, controller_.fromAny);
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
        state.clip = Clip::Read(element, from_);
        state.clip->path = state.name;
      } else if (kind == "to") {
        ReadWay(element, state.ways);
      } else {
        ReadBehaviour(element, state);
      }
    }
  }

  void ReadBehaviour(const pugi::xml_node& node, Controller::State& state) {
    from_.At(node);
    const Type* type = Type::Find(node.name());
    if (!type || !type->create || !type->Is(Type::Of<StateBehaviour>()))
      return from_.Problem(Join("unknown behaviour \"", node.name(), "\""));
    Component& behaviour = Lifecycle::AddQuietly(behaviours_, *type);
    ReadComponent(node, behaviour, from_);
    state.behaviours.push_back(static_cast<StateBehaviour*>(&behaviour));
  }

  void ReadWay(const pugi::xml_node& node, std::vector<Controller::Way>& ways) {
    from_.At(node);
    if (std::string_view(node.name()) != "to")
      return from_.Problem(Join("unknown element \"", node.name(), "\""));
    WayText text;
    ReadRecord(node, text, from_);
    Controller::Way way{controller_.FindState(text.state), {}, text.after, text.fade};
    if (!way.to && !text.state.empty()) from_.Problem("no state \"" + text.state + "\"");
    bool good = way.to;
    for (auto condition : SplitList(text.when)) good &= ReadCondition(condition, way.when);
    if (way.after < 0) way.after = way.when.empty() ? 1 : 0;
    if (good) ways.push_back(std::move(way));
  }

  /// "walking", "not walking", "pace above 2", "pace below 2", "lives is 3"
  bool ReadCondition(std::string_view text, std::vector<Controller::Condition>& when) {
    using Condition = Controller::Condition;
    constexpr std::pair<std::string_view, Condition::Test> tests[] = {
        {" above ", Condition::Above}, {" below ", Condition::Below}, {" is ", Condition::Is}};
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

/// Puts a controller's own states over those of the one it is like. Those of the same name keep
/// their ways, and whatever else isn't written anew.
void PutOver(pugi::xml_node like, const pugi::xml_node& own) {
  for (const auto& node : own.children()) {
    auto same = like.find_child_by_attribute(node.name(), "name", node.attribute("name").value());
    if (!same) {
      like.append_copy(node);
      continue;
    }
    for (const auto& attribute : node.attributes()) {
      same.remove_attribute(attribute.name());
      same.append_copy(attribute);
    }
    for (const auto& element : node.children()) same.append_copy(element);
  }
}

}  // namespace

std::shared_ptr<Controller> Controller::FromText(std::string_view text, const std::string& name) {
  ReadContext context(name, text);
  pugi::xml_document document;
  pugi::xml_node node = context.Parse(document);
  if (!node) return nullptr;
  pugi::xml_document likeDocument;
  if (const std::string like = node.attribute("like").value(); !like.empty()) {
    const std::string file = Resources::FileOf(like, Extensions);
    if (file.empty()) {
      context.At(node);
      context.Problem("no resource \"" + like + "\"");
      return nullptr;
    }
    const std::string likeText = Resources::ReadFile(file);
    const pugi::xml_node other = ReadContext(file, likeText).Parse(likeDocument);
    if (!other) return nullptr;
    PutOver(other, node);
    node = other;
  }
  auto made = std::make_shared<Controller>();
  Object& behaviours = Lifecycle::NewObject("behaviours", nullptr, true);
  made->behaviours_ = behaviours;
  Reader(*made, behaviours, context).Read(node);
  context.LinkAll();
  return made;
}

std::shared_ptr<Controller> Controller::FromFile(const std::string& file) {
  return FromText(Resources::ReadFile(file), file);
}

Controller::~Controller() { Destroy(behaviours_); }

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
