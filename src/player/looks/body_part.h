#pragma once

#include "engine/core/describe.h"

/// What can be dressed by itself.
enum class BodyPart { Head, Body, Legs };
DESCRIBE_ENUM(BodyPart, Head, Body, Legs)
inline constexpr BodyPart BodyParts[] = {BodyPart::Head, BodyPart::Body, BodyPart::Legs};
