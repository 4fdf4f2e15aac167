// Music as text: instruments, phrases, and parts that play phrases together.
//
//   <music name="title" tempo="84">
//     <instrument name="bell"> <layer bend="3.5, 2, 0.4" fall="1.5"/> </instrument>
//     <phrase name="call" instrument="bell" notes="g4 - - c5 e5 - - - | d5 - - c5 a4 - - -"/>
//     <phrase name="harp" instrument="string" low="c3" notes="1 2 3 4 5 4 3 2"/>
//     <part chords="C Am F:G C" phrases="call, harp"/>
//   </music>
//
// Notes: a token lasts one step. "-" holds the previous note, "." is silence, and "|" is ignored.
// Besides the names of notes there are the tones of the current chord: 1 is the lowest at or above
// `low`, 2 the next higher one and so on, and r is its root. "x" strikes a drum, "o" does so more
// softly. The notes of "c4+e4" sound together. A phrase is repeated until the part ends. There is
// one chord for each bar of four beats; the chords in "F:G" share a bar.
#pragma once

#include "synthesiser.h"

struct Instrument {
  std::string name;
  std::vector<Layer> layer;
  DESCRIBE(Instrument, void, name, layer)
};

struct Phrase {
  std::string name, instrument, notes;
  std::string low = "c4";
  float step = 0.5;  // beats
  float volume = 1, pan = 0;
  DESCRIBE(Phrase, void, name, instrument, notes, low, step, volume, pan)
};

struct Part {
  std::string chords;
  std::vector<std::string> phrases;
  DESCRIBE(Part, void, chords, phrases)
};

struct Music {
  std::string name;
  float tempo = 100;  // beats a minute
  float swing = 0;    // the delay of every second step, as a fraction of a step
  float room = 0.25;  // the strength of the echo
  bool loop = false;  // makes a seamless loop that ends on the last beat
  std::vector<Instrument> instrument;
  std::vector<Phrase> phrase;
  std::vector<Part> part;
  DESCRIBE(Music, void, name, tempo, swing, room, loop, instrument, phrase, part)
};

/// Renders the whole piece, until its last notes have faded. Throws std::runtime_error if a note, a
/// chord or a name is invalid.
Stereo Perform(const Music& music);
