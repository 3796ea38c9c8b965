#pragma once

#include "json/Value.h"

struct ScoreNote {
  double start, length;  // in beats
  double frequency;
  double strength;
};

struct ScoreLine {
  std::vector<ScoreNote> notes;
  double beats = 0;
};

// Reads the notes of one part of a score. Throws a std::runtime_error that names the wrong note.
//
//   {"voice": "harp", "level": 0.8, "beats": 0.5, "octave": -1, "notes": "D5 - F#5+A5:2@0.5"}
//
// A note is a pitch or several at once, then ":" and its beats, then "@" and its strength. "-" is a rest; "|"
// is ignored. "notes" may be a list of lines. "beats" is the usual length of the part's notes.
//
// Longer pieces are written in sections. The score has
//
//   "form": "A1 A2 B A1", "bar": 4, "chords": {"A": "D G Em:2 A4:2 D/F#", "B": "..."}
//
// and its parts have notes for each section: "notes": {"A": "1 3+4+5", "A2": "...", "B": "A"}. If "A2" has no
// notes, those of "A" are played. The name of a section stands for its notes, and a line that is shorter than
// its section is repeated. A digit is a tone of the present chord: 1 is its bass, 2 the fifth or root above
// that, 3 to 5 are the chord around middle C, from below, and 6 to 8 the same an octave higher.
ScoreLine ReadPart(const Json::Value& score, const Json::Value& part);
