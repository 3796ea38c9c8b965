#pragma once

#include "json/Value.h"

// A sound as numbers between -1 and 1.
struct Recording {
  static constexpr int32_t rate = 32000;
  std::vector<std::vector<float>> channels;  // all of one length

  size_t Frames() const { return channels.front().size(); }
  float Peak() const;
  // In decibels below full scale: of the loudest stretch of so many seconds.
  float Loudness(float seconds) const;
};

// Plays a score. Throws std::runtime_error, which names the note.
//
//   {"tempo": 480,      beats a minute
//    "loudness": -24,   what it is brought to, see Recording::Loudness
//    "room": 0.2,       how much of the hall is heard
//    "parts": [{"voice": "harp", "level": 0.8, "notes": "D5 - F#5+A5:2@0.5"}]}
//
// Score.h says how notes are written. The voices are harp, bass, bell, wood, drum and rattle, which are
// struck, and pad, air, flute, horn and strings, which are held. With a "form" or with "loop": BEATS it is
// music: in stereo, each part at its "pan". In a loop each part is repeated to the end, and what rings beyond
// the end sounds into the beginning. Noises that are no notes are "strokes" (Strokes.h).
Recording Synthesize(const Json::Value& score);
