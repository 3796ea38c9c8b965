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

// What one part of a score plays. Throws std::runtime_error, which names the note.
//
//   {"voice": "harp", "level": 0.8, "beats": 0.5, "octave": -1, "notes": "D5 - F#5+A5:2@0.5"}
//
// A note is a pitch or several at once, then its beats after ":" and its strength after "@"; "-" rests and
// "|" is for the eye. "notes" may be a list of lines, and a part's "beats" says how long a note usually is.
//
// A longer piece is written in sections. Its score says
//
//   "form": "A1 A2 B A1", "bar": 4, "chords": {"A": "D G Em:2 A4:2 D/F#", "B": "..."}
//
// and its parts say by section what they play: "notes": {"A": "1 3+4+5", "A2": "...", "B": "A"}. What is not
// written for "A2" is taken from "A", a section's name stands for its notes, and a line shorter than its
// section is repeated. A digit is a tone of the chord of that moment: 1 is its bass, 2 the fifth or root
// above that, 3 to 5 are the chord around the middle C from below, and 6 to 8 the same an octave higher.
ScoreLine ReadPart(const Json::Value& score, const Json::Value& part);
