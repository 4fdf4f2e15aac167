#pragma once

#include "engine/core/describe.h"

/// The parts of a body that can each wear a different skin.
enum class BodyPart { Head, Body, Legs };
DESCRIBE_ENUM(BodyPart, Head, Body, Legs)
inline constexpr BodyPart BodyParts[] = {BodyPart::Head, BodyPart::Body, BodyPart::Legs};
