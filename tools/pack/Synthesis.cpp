#include "tools/pack/Synthesis.h"

#include <complex>
#include <numbers>
#include <random>

#include "tools/pack/Score.h"
#include "tools/pack/Strokes.h"
#include "tools/pack/ThereAre.h"

namespace {

using Samples = std::vector<float>;

constexpr double rate = Recording::rate;
constexpr double turn = 2 * std::numbers::pi;
constexpr double silence = 0.001;  // 60 dB down

size_t FramesOf(double seconds) {
  return static_cast<size_t>(std::llround(seconds * rate));
}

// A smooth curve from 0 to 1.
double Soft(double t) {
  return t >= 1 ? 1 : t <= 0 ? 0 : t * t * (3 - 2 * t);
}

// --- the voices

struct Overtone {
  double ratio, level;
  double lasts;  // as a fraction of the voice's own time
};

struct Voice {
  std::string_view name;
  double attack;  // seconds
  // For a struck voice: seconds until the A above middle C has died away; lower notes take longer. For a held
  // voice: 0. It swells while its note lasts, and then fades as slowly as it came.
  double rings;
  std::vector<Overtone> overtones;
  double breath = 0, breathRatio = 1;  // how much noise there is, and around which overtone
  double gap = 0;                      // seconds between the end of a held note and the next
  double tires = INFINITY;             // seconds in which a held note would die away, its overtones sooner
  double trembles = 0;                 // by this fraction of its pitch, once it has been held for a while
  double falls = 0;                    // a note begins higher by this fraction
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
    {"bass",
     0.008,
     0.9,
     {{1, 1, 1}, {2, 0.8, 0.8}, {3, 0.45, 0.55}, {4, 0.25, 0.4}, {5, 0.12, 0.3}, {6, 0.06, 0.2}}},
    {"wood", 0.003, 0.3, {{1, 1, 1}, {2, 0.08, 0.5}, {4, 0.16, 0.25}}},
    {"pad", 0.9, 0, {{1, 0.8}, {1.003, 0.25}, {1.997, 0.2}, {2.004, 0.1}, {3, 0.07}, {4.005, 0.02}}},
    {.name = "air", .attack = 0.9, .breath = 0.5},
    {.name = "flute",
     .attack = 0.035,
     .overtones = {{1, 1}, {2, 0.24}, {3, 0.1}, {4, 0.025}},
     .breath = 0.03,
     .breathRatio = 2,
     .gap = 0.03,
     .tires = 22,
     .trembles = 0.005},
    {.name = "horn",
     .attack = 0.045,
     .overtones = {{1, 0.7},
                   {1.003, 0.15},
                   {2, 0.62},
                   {3, 0.42},
                   {3.006, 0.1},
                   {4, 0.26},
                   {5, 0.15},
                   {6, 0.08},
                   {7, 0.04},
                   {8, 0.02}},
     .gap = 0.06,
     .tires = 14,
     .trembles = 0.002},
    {.name = "strings",
     .attack = 0.04,
     .overtones = {{1, 0.7},
                   {1.004, 0.25},
                   {1.996, 0.35},
                   {2.005, 0.16},
                   {3, 0.26},
                   {3.011, 0.1},
                   {3.99, 0.18},
                   {5.01, 0.13},
                   {6, 0.09},
                   {6.98, 0.07},
                   {8.02, 0.05},
                   {9, 0.03}},
     .gap = 0.05,
     .tires = 20,
     .trembles = 0.004},
    {.name = "drum",
     .attack = 0.004,
     .rings = 0.3,
     .overtones = {{1, 1, 1}, {1.5, 0.45, 0.6}, {2, 0.35, 0.45}, {2.45, 0.2, 0.3}, {4.1, 0.12, 0.12}},
     .breath = 0.1,
     .breathRatio = 7,
     .falls = 0.5},
    {.name = "rattle", .attack = 0.004, .rings = 0.9, .breath = 1.2},
};

const Voice& VoiceOf(const Json::Value& part) {
  const auto voice = std::ranges::find(voices, part["voice"].View(), &Voice::name);
  if (voice == std::end(voices))
    throw std::runtime_error("there is no voice \"" + part["voice"].Text() + "\"" +
                             ThereAre(voices, &Voice::name));
  return *voice;
}

// Adds a sine that dies away in this many seconds.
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

// Adds noise that has passed through two resonators, and dies away like the sine.
void AddBreath(Samples& samples, double frequency, double level, double seconds) {
  const double keeps = std::pow(silence, 1 / (seconds * rate));
  std::minstd_rand chance(static_cast<uint32_t>(frequency));
  const double pull = 2 * std::sin(std::numbers::pi * frequency / rate), damping = 0.35;
  std::array<double, 2> low{}, band{};
  for (float& sample : samples) {
    double value = static_cast<double>(chance()) / std::minstd_rand::max() * 2 - 1;
    for (size_t i = 0; i < 2; ++i) {
      low[i] += pull * band[i];
      value = band[i] += pull * (value - low[i] - damping * band[i]);
    }
    sample += static_cast<float>(value * (level *= keeps));
  }
}

// Plays the samples faster and slower, so that their pitch trembles or falls.
Samples Bent(const Samples& samples, const Voice& voice) {
  Samples bent(samples.size());
  double at = 0;
  for (size_t i = 0; i < bent.size() && at + 1 < static_cast<double>(samples.size()); ++i) {
    const auto before = static_cast<size_t>(at);
    bent[i] = std::lerp(samples[before], samples[before + 1], static_cast<float>(at - std::floor(at)));
    const double since = static_cast<double>(i) / rate;
    at += 1 + voice.trembles * Soft(since / 0.5) * std::sin(since * 5.3 * turn) +
          voice.falls * (1 - Soft(since / 0.06));
  }
  return bent;
}

Samples Play(const Voice& voice, double frequency, double seconds) {
  const bool held = voice.rings == 0;
  const double length = std::max(seconds - voice.gap, seconds / 2);
  const double rings = held ? INFINITY : voice.rings * std::sqrt(440 / frequency);
  const double attack = held ? std::min(voice.attack, length) : voice.attack;
  const double release = held ? attack * 1.5 : rings / 4;
  Samples samples(FramesOf(held ? length + release : rings));
  for (const Overtone& overtone : voice.overtones) {
    const double lasts = held ? voice.tires / std::sqrt(overtone.ratio) : rings * overtone.lasts;
    AddSine(samples, frequency * overtone.ratio, overtone.level, lasts);
  }
  if (voice.breath > 0) AddBreath(samples, frequency * voice.breathRatio, voice.breath, rings * 0.6);
  if (voice.trembles > 0 || voice.falls > 0) samples = Bent(samples, voice);
  for (size_t i = 0; i < samples.size(); ++i) {
    const double since = static_cast<double>(i) / rate, left = static_cast<double>(samples.size() - i) / rate;
    samples[i] *= static_cast<float>(Soft(since / attack) * Soft(left / release));
  }
  return samples;
}

void Mix(Samples& into, size_t at, const Samples& samples, double level) {
  into.resize(std::max(into.size(), at + samples.size()));
  for (size_t i = 0; i < samples.size(); ++i) into[at + i] += samples[i] * static_cast<float>(level);
}

void AddPart(Recording& recording, const Json::Value& part, const ScoreLine& line, double beat, double loop) {
  const Voice& voice = VoiceOf(part);
  const double rounds = loop > 0 ? loop / line.beats : 1;
  if (std::abs(rounds - std::round(rounds)) > 1e-4) {
    throw std::runtime_error("the " + std::to_string(line.beats) + " beats of the " +
                             std::string(voice.name) + " do not go into the loop");
  }
  const double side = (part["pan"].AsFloat() + 1) * turn / 8;
  std::map<std::pair<double, double>, Samples> played;  // by frequency and length
  for (const ScoreNote& note : line.notes) {
    Samples& samples = played[{note.frequency, note.length}];
    if (samples.empty()) samples = Play(voice, note.frequency, note.length * beat);
    for (double round = 0; round < std::round(rounds); ++round) {
      const size_t at = FramesOf((note.start + round * line.beats) * beat);
      Mix(recording.channels.front(), at, samples, note.strength * std::cos(side));
      if (recording.channels.size() > 1)
        Mix(recording.channels.back(), at, samples, note.strength * std::sin(side));
    }
  }
}

// --- the hall

// Eight echoes that feed each other, and get a little duller each time.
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

// Nobody hears the end of a tail, but it would keep a channel busy and make the file larger.
void CutTail(Recording& recording) {
  const float least = recording.Peak() * 0.01f;
  const auto isHeard = [least](float sample) { return std::abs(sample) >= least; };
  size_t frames = 0;
  for (const Samples& channel : recording.channels)
    frames =
        std::max<size_t>(frames, channel.rend() - std::find_if(channel.rbegin(), channel.rend(), isHeard));
  const size_t fade = frames / 4;
  for (Samples& channel : recording.channels) {
    channel.resize(frames);
    for (size_t i = 0; i < fade; ++i)
      channel[frames - 1 - i] *= static_cast<float>(Soft(static_cast<double>(i) / static_cast<double>(fade)));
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
  const bool canBePlayed =
      score["parts"].IsEmpty() ? !score["strokes"].IsEmpty() : score["tempo"].AsFloat() > 0;
  if (!canBePlayed || !score.Has("loudness")) {
    throw std::runtime_error("a score needs a loudness, and parts with a tempo or strokes");
  }
  const double beat = 60 / score["tempo"].AsFloat(), loop = score["loop"].AsFloat();
  const bool isMusic = loop > 0 || score.Has("form");
  Recording recording;
  recording.channels.resize(isMusic ? 2 : 1);
  for (const Json::Value part : score["parts"].Elements())
    AddPart(recording, part, ReadPart(score, part), beat, loop);
  for (size_t ear = 0; ear < recording.channels.size(); ++ear) {
    Samples& channel = recording.channels[ear];
    for (const Json::Value stroke : score["strokes"].Elements()) AddStroke(channel, stroke, Recording::rate);
    AddRoom(channel, score["room"].AsFloat(), isMusic ? 3.2 : 1.1, ear);
    if (loop > 0) FoldIntoLoop(channel, FramesOf(loop * beat));
  }
  if (loop <= 0) CutTail(recording);
  // The ear judges a short sound by its loudest moment, and music by its loudest phrase.
  BringTo(recording, score["loudness"].AsFloat(), isMusic ? 3.0f : 0.1f);
  return recording;
}
