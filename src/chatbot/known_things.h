#pragma once

#include "chatbot/chatbot.h"

class Pettable;

/// Writes the state of the game into the chatbot's predicates, so that the rules can speak of it:
///
///   hour      morning, day, evening or night
///   weather   what the sky looks like
///   land      the name of the world, if the chatbot may say it
///   wish      a quest of this world that isn't done
///   pet       the kind of the animal that follows the player
///   coins     how many the player has
///   met       yes, if that person remembers lines of a talk with the player
///
/// A predicate is empty if there is no such thing.
void TellKnownThings(const Pettable& person, Chatbot& chatbot);
