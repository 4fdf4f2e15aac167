/*
 * Hangs a sign above its object at the start, multiplying the template's own scale.
 */
#include "combat/object_indicator.h"

REGISTER_COMPONENT(ObjectIndicator)

void ObjectIndicator::OnStart() {
  engine::Object& sign = engine::Instantiate(*indicatorTemplate, &Owner());
  sign.SetLocalPosition(engine::Up * position);
  sign.SetLocalScale(sign.LocalScale() * scale);
}
