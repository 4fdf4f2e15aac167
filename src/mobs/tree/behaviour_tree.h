// Behaviour trees, with which mobs decide what to do. The root is ticked in each physics step, and
// every node that is ticked reports success, failure or that it is still running.
//
//   auto tree = Make<SelectorNode>(
//       Make<SequenceNode>(Make<IsPlayerCloseNode>(mob, 4.0f), Make<RunNode>(mob)),
//       Make<LoopNode>(Make<WaitNode>(2.0f, 5.0f), Make<WanderNode>(mob)));
//   tree->Update();                       // in each step
//
// Nodes are not reset when their branch is left: a wait that has begun still ends at its time, and
// a loop resumes at the child where it stopped.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/clock.h"

namespace Common::BehaviourTrees {

enum class Status { SUCCESS, FAILURE, RUNNING };

class Node {
 public:
  virtual ~Node() = default;
  /// Ticks the node once and stores the result in `status`.
  virtual void Update() = 0;

  Status status = Status::SUCCESS;
};
using NodePtr = std::unique_ptr<Node>;

/// Creates a node. The arguments of a composite node are its children.
template <class T, class... Arguments>
std::unique_ptr<T> Make(Arguments&&... arguments) {
  return std::make_unique<T>(std::forward<Arguments>(arguments)...);
}

class CompositeNode : public Node {
 public:
  template <class... Nodes>
  explicit CompositeNode(std::unique_ptr<Nodes>... nodes) {
    Add(std::move(nodes)...);
  }
  template <class... Nodes>
  void Add(std::unique_ptr<Nodes>... nodes) {
    (children.push_back(std::move(nodes)), ...);
  }

 protected:
  std::vector<NodePtr> children;
};

/// Ticks its children in order, always from the first, and stops at one that doesn't succeed.
class SequenceNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// Ticks its children in order, always from the first, and stops at one that doesn't fail.
class SelectorNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// Ticks all its children, whatever their status, and always succeeds. It is the root of every
/// mob's tree.
class ParallelNode : public CompositeNode {
 public:
  using CompositeNode::CompositeNode;
  void Update() override;
};

/// Ticks one child per update, and moves on to the next once that child has succeeded or failed. It
/// wraps around and is always RUNNING. It needs at least one child.
class LoopNode : public CompositeNode {
 public:
  template <class... Nodes>
  explicit LoopNode(std::unique_ptr<Nodes>... nodes) : CompositeNode(std::move(nodes)...) {
    status = Status::RUNNING;
  }
  void Update() override;

 private:
  std::size_t currentNodeIndex_ = 0;
};

// Leaves that don't need a mob

/// Is RUNNING for a random time between `from` and `to` seconds, then succeeds. The next tick
/// starts a new wait.
class WaitNode : public Node {
 public:
  WaitNode(float from, float to) : from_(from), to_(to) {}
  explicit WaitNode(float duration) : WaitNode(duration, duration) {}
  void Update() override;

 private:
  float from_, to_;
  double endTime_ = 0;
};

/// Fails until its cooldown has run out. With `autoSetCooldown`, every update starts a new cooldown
/// of `cooldown` seconds, so it succeeds only after it has not been ticked for that long.
class CooldownNode : public Node {
 public:
  explicit CooldownNode(bool autoSetCooldown = false, float cooldown = 0)
      : autoSetCd_(autoSetCooldown), cd_(cooldown) {}
  void SetCooldown(float seconds) { endTime_ = engine::Clock::Time() + seconds; }
  void Update() override;

 private:
  bool autoSetCd_;
  float cd_;
  double endTime_ = 0;
};

/// Succeeds once, then fails for ever.
class OneUseNode : public Node {
 public:
  void Update() override {
    status = std::exchange(hasBeenUsed_, true) ? Status::FAILURE : Status::SUCCESS;
  }

 private:
  bool hasBeenUsed_ = false;
};

/// Fails once, then succeeds for ever: in a selector it lets the next child run one time.
class HasAlreadyDiedNode : public Node {
 public:
  void Update() override {
    status = std::exchange(hasDied_, true) ? Status::SUCCESS : Status::FAILURE;
  }

 private:
  bool hasDied_ = false;
};

/// Logs a warning on every update and succeeds. It shows which branch of a tree is reached.
class DebugLog : public Node {
 public:
  explicit DebugLog(std::string message) : msg_(std::move(message)) {}
  void Update() override;

 private:
  std::string msg_;
};

}  // namespace Common::BehaviourTrees
