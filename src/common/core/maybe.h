// Steps on what may be missing: a pointer, a Ref, an optional.
//
//   using namespace Common::Utils::MaybeMonad;
//   int hp = Return(With(player, &Player::vehicle), &Vehicle::health, 0);   // 0 on foot
#pragma once

#include <functional>
#include <utility>

namespace Common::Utils::MaybeMonad {

/// What `evaluator` gives for the thing; nothing, or the default value, without one.
template <class Maybe, class Evaluator>
auto With(const Maybe& o, Evaluator&& evaluator) {
  using Result = std::decay_t<std::invoke_result_t<Evaluator, decltype(*o)>>;
  return o ? std::invoke(evaluator, *o) : Result();
}
template <class Maybe, class Evaluator, class Result>
Result Return(const Maybe& o, Evaluator&& evaluator, Result failureValue) {
  return o ? Result(std::invoke(evaluator, *o)) : std::move(failureValue);
}

/// The thing if `evaluator` says yes to it, else nothing.
template <class Maybe, class Evaluator>
Maybe If(const Maybe& o, Evaluator&& evaluator) {
  return o && std::invoke(evaluator, *o) ? o : Maybe();
}
template <class Maybe, class Evaluator>
Maybe Unless(const Maybe& o, Evaluator&& evaluator) {
  return o && !std::invoke(evaluator, *o) ? o : Maybe();
}

/// Runs `action` on the thing, if there is one, and hands it on.
template <class Maybe, class Action>
const Maybe& Do(const Maybe& o, Action&& action) {
  if (o) std::invoke(action, *o);
  return o;
}

}  // namespace Common::Utils::MaybeMonad
