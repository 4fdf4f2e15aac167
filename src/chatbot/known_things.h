#pragma once

#include "chatbot/interpreter/settings_dictionary.h"

class Pettable;

/// Tells what can be seen from where the player stands, and what that person knows, for the rules
/// of one line:
///
///   hour      morning, day, evening or night
///   weather   what the sky looks like
///   land      the name of the world
///   wish      a quest of this world that isn't done
///   pet       the kind of the animal that goes with him
///   coins     how many the player has
///   met       yes, if the player has talked with that person before
///
/// What there is none of, is empty.
void TellKnownThings(const Pettable& person, Verbolt::SettingsDictionary& predicates);
