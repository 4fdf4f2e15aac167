#pragma once

#include "chatbot/interpreter/settings_dictionary.h"

/// Tells what can be seen from where the player stands, for the rules of one line:
///
///   hour      morning, day, evening or night
///   weather   what the sky looks like
///   land      the name of the world
///   wish      a quest of this world that isn't done
///   pet       the kind of the animal that goes with him
///
/// What there is none of, is empty.
void TellKnownThings(Verbolt::SettingsDictionary& predicates);
