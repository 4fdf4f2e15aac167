/*
 * Makes one object resemble another by copying its local transform and the fields of its live
 * components. Each of these is paired with the first live match on the target, or with a newly
 * added component; components that only the target has are left alone.
 */
#include "common/core/copy_components.h"

namespace Common::Utils {

void CopyComponents::CopyFields(const engine::Component& copyFrom, engine::Component& copyTo) {
  for (const auto& field : copyTo.GetType().fields) {
    // A field that the source lacks, or has with another type, keeps its value in the target.
    const auto* source = copyFrom.GetType().FindField(field.name);
    if (source && *source->type == *field.type) field.copy(copyTo, source->at(copyFrom));
  }
}

void CopyComponents::CopySceneObjectComponents(const engine::Object& copyFrom,
                                               engine::Object& copyTo) {
  copyTo.SetLocalPosition(copyFrom.LocalPosition());
  copyTo.SetLocalRotation(copyFrom.LocalRotation());
  copyTo.SetLocalScale(copyFrom.LocalScale());
  for (const auto& component : copyFrom.Components()) {
    if (!component->Alive()) continue;
    const auto& type = component->GetType();
    auto matches = [&](const auto& other) { return other->Alive() && other->GetType().Is(type); };
    auto found = std::ranges::find_if(copyTo.Components(), matches);
    CopyFields(*component, found != copyTo.Components().end() ? **found : copyTo.Add(type));
  }
}

}  // namespace Common::Utils
