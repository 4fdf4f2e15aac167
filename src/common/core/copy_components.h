// Takes over the state of one component or object into another.
#pragma once

#include "engine/core/object.h"

namespace Common::Utils::CopyComponents {

/// Copies each field that both have by the same name and of the same type. The two may be of
/// different classes. References lead to the same things afterwards.
void CopyFields(const engine::Component& copyFrom, engine::Component& copyTo);

/// Copies the placement and the fields of all components. Those that `copyTo` lacks are added, one
/// of each class.
void CopySceneObjectComponents(const engine::Object& copyFrom, engine::Object& copyTo);

}  // namespace Common::Utils::CopyComponents
