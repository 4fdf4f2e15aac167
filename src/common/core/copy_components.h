// Copies the state of one component or object into another.
#pragma once

#include "engine/core/object.h"

namespace Common::Utils::CopyComponents {

/// Copies each field that both components have with the same name and type. They may be of
/// different classes. References are copied shallowly.
void CopyFields(const engine::Component& copyFrom, engine::Component& copyTo);

/// Copies the local position, rotation and scale, and the fields of all components, but no
/// children. Components that `copyTo` lacks are added, one of each class.
void CopySceneObjectComponents(const engine::Object& copyFrom, engine::Object& copyTo);

}  // namespace Common::Utils::CopyComponents
