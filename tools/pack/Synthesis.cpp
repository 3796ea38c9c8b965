#include "tools/pack/Synthesis.h"

#include <complex>
#include <numbers>
#include <random>
#include <sstream>

#include "json/Text.h"

namespace {

using Samples = std::vector<float>;

constexpr double rate = Recording::rate;
constexpr double turn = 2 * std::numbers::pi;
constexpr double silence = 0.001;  // 60 dB down

size_t FramesOf(double seconds) {
  return static_cast<size_t>(std::llround(seconds * rate));
}

// From 0 to 1 without a corner at either end.
double Soft(double t) {
  return t >= 1 ? 1 : t <= 0 ? 0 : t * t * (3 - 2 * t);
}

// --- the score

struct Note {
  double start, length;  // in seconds
  double frequency;
  double strength;
};

double NumberAfter(char mark, const std::string& word, double usual) {
  const size_t begin = word.find(mark);
  if (begin == word.npos) return usual;
  const std::string text = word.substr(begin + 1, word.find_first_of(":@", begin + 1) - begin - 1);
  const std::optional<float> number = Json::ParseFloat(text);
  if (!number || *number <= 0) throw std::runtime_error("\"" + word + "\" needs a number above 0");
  return *number;
}

// "A4", "F#5", "Bb3"
double FrequencyOf(const std::string& pitch) {
  const size_t step = pitch.empty() ? pitch.npos : std::string_view("C D EF G A B").find(pitch.front());
  const std::string sign = pitch.size() < 2 ? "?" : pitch.substr(1, pitch.size() - 2);
  if (step == pitch.npos || (!sign.empty() && sign != "#" && sign != "b") || pitch.back() < '1' ||
      pitch.back() > '7') {
    throw std::runtime_error("\"" + pitch + "\" is no pitch");
  }
  const int32_t key = 12 * (pitch.back() - '4') + static_cast<int32_t>(step) + (sign == "#") - (sign == "b");
  return 440 * std::exp2((key - 9) / 12.0);
}

struct Line {
  std::vector<Note> notes;
  double beats = 0;
};

Line LineOf(const Json::Value& part, double beat) {
  std::string text = part["notes"].IsString() ? part["notes"].Text() : "";
  for (const Json::Value row : part["notes"].Elements()) text += row.Text() + " ";
  const double usualBeats = part.Has("beats") ? part["beats"].AsFloat() : 1;
  const double level = part.Has("level") ? part["level"].AsFloat() : 1;

  Line line;
  std::istringstream words(text);
  for (std::string word; words >> word;) {
    if (word == "|") continue;
    const double beats = NumberAfter(':', word, usualBeats);
    std::istringstream pitches(word.substr(0, word.find_first_of(":@")));
    for (std::string pitch; std::getline(pitches, pitch, '+') && pitch != "-";) {
      line.notes.push_back(
          {line.beats * beat, beats * beat, FrequencyOf(pitch), level * NumberAfter('@', word, 1)});
    }
    line.beats += beats;
  }
  return line;
}

// --- the voices

struct Overtone {
  double ratio, level;
  double lasts;  // as a part of the voice's ringing
};

struct Voice {
  std::string_view name;
  double attack;  // seconds
  // Of one that is struck: seconds until the A above the middle has died away; lower notes take longer.
  // One that is held, with 0, swells for as long as its note lasts and then goes as slowly as it came.
  double rings;
  std::vector<Overtone> overtones;  // without any it is breath around the pitch
};

const Voice voices[] = {
    {"harp",
     0.006,
     2.0,
     {{1, 1, 1}, {2, 0.42, 0.6}, {3, 0.2, 0.4}, {4, 0.09, 0.28}, {5, 0.05, 0.2}, {6, 0.02, 0.14}}},
    {"bell",
     0.008,
     3.2,
     {{1, 1, 1}, {1.002, 0.25, 0.9}, {2, 0.26, 0.55}, {3.01, 0.08, 0.3}, {4.2, 0.04, 0.12}}},
    {"wood", 0.003, 0.3, {{1, 1, 1}, {2, 0.08, 0.5}, {4, 0.16, 0.25}}},
    {"pad", 0.9, 0, {{1, 0.8}, {1.003, 0.25}, {1.997, 0.2}, {2.004, 0.1}, {3, 0.07}, {4.005, 0.02}}},
    {"air", 0.9, 0, {}},
};

const Voice& VoiceOf(const Json::Value& part) {
  const auto voice = std::ranges::find(voices, part["voice"].View(), &Voice::name);
  if (voice == std::end(voices))
    throw std::runtime_error("there is no voice \"" + part["voice"].Text() + "\"");
  return *voice;
}

// Adds a sine that loses all but the last of its strength in so many seconds.
void AddSine(Samples& samples, double frequency, double level, double seconds) {
  if (frequency > rate * 0.4) return;
  const std::complex step = std::polar(std::pow(silence, 1 / (seconds * rate)), turn * frequency / rate);
  double x = level, y = 0;
  for (float& sample : samples) {
    sample += static_cast<float>(y);
    std::tie(x, y) = std::pair(x * step.real() - y * step.imag(), x * step.imag() + y * step.real());
    if (std::abs(x) + std::abs(y) < 1e-6) return;
  }
}

// Noise through two resonators.
void AddBreath(Samples& samples, double frequency) {
  std::minstd_rand chance(static_cast<uint32_t>(frequency));
  const double pull = 2 * std::sin(std::numbers::pi * frequency / rate), damping = 0.35;
  std::array<double, 2> low{}, band{};
  for (float& sample : samples) {
    double value = static_cast<double>(chance()) / std::minstd_rand::max() * 2 - 1;
    for (size_t i = 0; i < 2; ++i) {
      low[i] += pull * band[i];
      value = band[i] += pull * (value - low[i] - damping * band[i]);
    }
    sample += static_cast<float>(value * 0.5);
  }
}

Samples Play(const Voice& voice, const Note& note) {
  const bool held = voice.rings == 0;
  const double rings = held ? INFINITY : voice.rings * std::sqrt(440 / note.frequency);
  const double attack = held ? std::min(voice.attack, note.length) : voice.attack;
  const double release = held ? attack * 1.5 : rings / 4;
  Samples samples(FramesOf(held ? note.length + release : rings));
  for (const Overtone& overtone : voice.overtones) {
    AddSine(samples, note.frequency * overtone.ratio, overtone.level, held ? rings : rings * overtone.lasts);
  }
  if (voice.overtones.empty()) AddBreath(samples, note.frequency);
  for (size_t i = 0; i < samples.size(); ++i) {
    const double since = static_cast<double>(i) / rate, left = static_cast<double>(samples.size() - i) / rate;
    samples[i] *= static_cast<float>(note.strength * Soft(since / attack) * Soft(left / release));
  }
  return samples;
}

void Mix(Samples& into, size_t at, const Samples& samples, double level) {
  into.resize(std::max(into.size(), at + samples.size()));
  for (size_t i = 0; i < samples.size(); ++i) into[at + i] += samples[i] * static_cast<float>(level);
}

void AddPart(Recording& recording, const Json::Value& part, double beat, double loop) {
  const Voice& voice = VoiceOf(part);
  const Line line = LineOf(part, beat);
  if (line.notes.empty()) throw std::runtime_error("a part has no notes");
  const double rounds = loop > 0 ? loop / line.beats : 1;
  if (std::abs(rounds - std::round(rounds)) > 1e-4) {
    throw std::runtime_error("the " + std::to_string(line.beats) + " beats of the " +
                             std::string(voice.name) + " do not go into the loop");
  }
  const double side = (part["pan"].AsFloat() + 1) * turn / 8;
  for (const Note& note : line.notes) {
    const Samples samples = Play(voice, note);
    for (double round = 0; round < std::round(rounds); ++round) {
      const size_t at = FramesOf(note.start + round * line.beats * beat);
      Mix(recording.channels.front(), at, samples, std::cos(side));
      if (recording.channels.size() > 1) Mix(recording.channels.back(), at, samples, std::sin(side));
    }
  }
}

// --- the hall

// Eight echoes that feed each other, each a little duller whenever it comes round.
void AddRoom(Samples& samples, double amount, double seconds, size_t ear) {
  constexpr std::array<size_t, 8> delays = {947, 1163, 1361, 1579, 1847, 2089, 2381, 2711};
  struct Echo {
    std::vector<double> way;
    double keeps, dulled = 0;
  };
  std::vector<Echo> echoes;
  for (const size_t delay : delays) {
    echoes.push_back({std::vector<double>(delay + ear * 46),
                      std::pow(silence, static_cast<double>(delay) / (seconds * rate))});
  }
  samples.resize(samples.size() + FramesOf(seconds));
  for (size_t i = 0; i < samples.size(); ++i) {
    double sum = 0, heard = 0, sign = 1;
    for (Echo& echo : echoes) {
      echo.dulled += 0.6 * (echo.way[i % echo.way.size()] * echo.keeps - echo.dulled);
      sum += echo.dulled;
      heard += echo.dulled * (sign = -sign);
    }
    for (Echo& echo : echoes) echo.way[i % echo.way.size()] = samples[i] + echo.dulled - sum / 4;
    samples[i] += static_cast<float>(heard * amount / 4);
  }
}

// --- the end

void FoldIntoLoop(Samples& samples, size_t frames) {
  for (size_t i = frames; i < samples.size(); ++i) samples[i % frames] += samples[i];
  samples.resize(frames);
}

// Nobody hears the last of a tail, but it would keep a channel and fill the file.
void CutTail(Samples& samples, float peak) {
  while (!samples.empty() && std::abs(samples.back()) < peak * 0.01f) samples.pop_back();
  const size_t fade = samples.size() / 4;
  for (size_t i = 0; i < fade; ++i) {
    samples[samples.size() - 1 - i] *=
        static_cast<float>(Soft(static_cast<double>(i) / static_cast<double>(fade)));
  }
}

void BringTo(Recording& recording, float loudness, float seconds) {
  const float gain = std::pow(10.0f, (loudness - recording.Loudness(seconds)) / 20);
  for (Samples& channel : recording.channels) {
    for (float& sample : channel) sample *= gain;
  }
  // Encoding overshoots a little.
  if (!(recording.Peak() < 0.8f)) throw std::runtime_error("at that loudness it would clip");
}

}  // namespace

float Recording::Peak() const {
  float peak = 0;
  for (const Samples& channel : channels) {
    for (const float sample : channel) peak = std::max(peak, std::abs(sample));
  }
  return peak;
}

float Recording::Loudness(float seconds) const {
  const size_t stretch = FramesOf(seconds);
  double energy = 0, most = 0;
  for (size_t i = 0; i < Frames(); ++i) {
    for (const Samples& channel : channels) {
      energy += channel[i] * channel[i];
      if (i >= stretch) energy -= channel[i - stretch] * channel[i - stretch];
    }
    most = std::max(most, energy);
  }
  return static_cast<float>(10 * std::log10(most / static_cast<double>(stretch * channels.size())));
}

Recording Synthesize(const Json::Value& score) {
  if (score["tempo"].AsFloat() <= 0 || score["parts"].IsEmpty() || !score.Has("loudness")) {
    throw std::runtime_error("a score needs a tempo, a loudness and parts");
  }
  const double beat = 60 / score["tempo"].AsFloat(), loop = score["loop"].AsFloat();
  const bool isMusic = loop > 0;
  Recording recording;
  recording.channels.resize(isMusic ? 2 : 1);
  for (const Json::Value part : score["parts"].Elements()) AddPart(recording, part, beat, loop);
  for (size_t ear = 0; ear < recording.channels.size(); ++ear) {
    Samples& channel = recording.channels[ear];
    AddRoom(channel, score["room"].AsFloat(), isMusic ? 3.2 : 1.1, ear);
    if (isMusic) {
      FoldIntoLoop(channel, FramesOf(loop * beat));
    } else {
      CutTail(channel, recording.Peak());
    }
  }
  // The ear judges a short sound by its loudest moment, and music by its loudest phrase.
  BringTo(recording, score["loudness"].AsFloat(), isMusic ? 3.0f : 0.1f);
  return recording;
}
