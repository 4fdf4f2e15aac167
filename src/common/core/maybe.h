// Null-safe chaining for pointers, Refs and optionals.
//
//   using namespace Common::Utils::MaybeMonad;
//   int hp = Return(With(player, &Player::vehicle), &Vehicle::health, 0);   // 0 on foot
#pragma once

#include <functional>
#include <utility>

namespace Common::Utils::MaybeMonad {

/// Applies `evaluator` to the value of `o`. If `o` is empty, the result is empty or the default.
template <class Maybe, class Evaluator>
auto With(const Maybe& o, Evaluator&& evaluator) {
  using Result = std::decay_t<std::invoke_result_t<Evaluator, decltype(*o)>>;
  return o ? std::invoke(evaluator, *o) : Result();
}
template <class Maybe, class Evaluator, class Result>
Result Return(const Maybe& o, Evaluator&& evaluator, Result failureValue) {
  return o ? Result(std::invoke(evaluator, *o)) : std::move(failureValue);
}

/// Returns `o` if it has a value for which `evaluator` is true, and an empty one otherwise.
template <class Maybe, class Evaluator>
Maybe If(const Maybe& o, Evaluator&& evaluator) {
  return o && std::invoke(evaluator, *o) ? o : Maybe();
}
template <class Maybe, class Evaluator>
Maybe Unless(const Maybe& o, Evaluator&& evaluator) {
  return o && !std::invoke(evaluator, *o) ? o : Maybe();
}

/// Calls `action` with the value of `o`, if it has one, and returns `o`.
template <class Maybe, class Action>
const Maybe& Do(const Maybe& o, Action&& action) {
  if (o) std::invoke(action, *o);
  return o;
}

}  // namespace Common::Utils::MaybeMonad
