#pragma once

#include "json/Value.h"

// A sound as numbers between -1 and 1.
struct Recording {
  static constexpr int32_t rate = 32000;
  std::vector<std::vector<float>> channels;  // all of one length

  size_t Frames() const { return channels.front().size(); }
  float Peak() const;
  // The loudness of the loudest stretch of this many seconds, in decibels below full scale.
  float Loudness(float seconds) const;
};

// Plays a score. Throws a std::runtime_error that names the wrong note.
//
//   {"tempo": 480,      beats per minute
//    "loudness": -24,   the result is brought to this, see Recording::Loudness
//    "room": 0.2,       how much reverberation there is
//    "parts": [{"voice": "harp", "level": 0.8, "notes": "D5 - F#5+A5:2@0.5"}]}
//
// Score.h explains how notes are written. The voices are harp, bass, bell, wood, drum and rattle, which are
// struck, and pad, air, flute, horn and strings, which are held. A score with a "form" or "loop": BEATS is
// music, in stereo, with each part at its "pan". In a loop each part is repeated to the end, and tones that
// ring longer continue at the beginning. Noises are written as "strokes" (Strokes.h).
Recording Synthesize(const Json::Value& score);
