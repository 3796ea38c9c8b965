#include "tools/pack/Strokes.h"

#include <numbers>
#include <random>

#include "tools/pack/ThereAre.h"

namespace {

constexpr double turn = 2 * std::numbers::pi;

// Returns one sample after another. A pitch is a fraction of the sampling rate; `done` goes from 0 to 1.
class Source {
 public:
  explicit Source(uint32_t seed) : _chance(seed) {}

  double Tone(double pitch, double) { return std::sin(_phase += turn * pitch); }

  double Steel(double pitch, double done) {
    _phase += turn * pitch;
    double sum = 0, level = 0.6;
    for (const double ratio : {1.0, 2.0, 2.76, 4.07, 5.4}) {
      if (pitch * ratio < 0.4) sum += level * std::sin(_phase * ratio) * std::exp(-done * (ratio - 1) * 1.5);
      level *= 0.7;
    }
    return sum;
  }

  double Buzz(double pitch, double) {
    _waver += (Noise() * 3 - _waver) * 0.002;
    _phase += turn * pitch * (1 + _waver);
    double sum = 0;
    for (int32_t overtone = 1; overtone <= 12 && pitch * overtone < 0.4; ++overtone)
      sum += std::sin(_phase * overtone) / overtone;
    return sum * 0.6;
  }

  // Equally loud at every pitch.
  double Rush(double pitch, double) { return Around(pitch, Noise()) * 0.4 / std::sqrt(pitch); }

  double Crackle(double pitch, double done) {
    if (std::abs(Noise()) < 0.004 * (1 - 0.7 * done)) _grain = 1 + std::abs(Noise());
    _grain *= 1 - pitch * 0.3;
    return Rush(pitch, done) * _grain;
  }

 private:
  double Noise() { return static_cast<double>(_chance()) / std::minstd_rand::max() * 2 - 1; }

  double Around(double pitch, double value) {
    constexpr double damping = 0.9;
    const double pull = 2 * std::sin(std::numbers::pi * std::min(pitch, 0.15));
    for (size_t i = 0; i < _band.size(); ++i) {
      _low[i] += pull * _band[i];
      value = damping * (_band[i] += pull * (value - _low[i] - damping * _band[i]));
    }
    return value;
  }

  std::minstd_rand _chance;
  double _phase = 0, _waver = 0, _grain = 1;
  std::array<double, 2> _low{}, _band{};
};

using Sound = double (Source::*)(double pitch, double done);

Sound SoundOf(const std::string& name) {
  static const std::map<std::string, Sound> sounds = {{"tone", &Source::Tone},
                                                      {"steel", &Source::Steel},
                                                      {"buzz", &Source::Buzz},
                                                      {"rush", &Source::Rush},
                                                      {"crackle", &Source::Crackle}};
  const auto found = sounds.find(name);
  if (found == sounds.end())
    throw std::runtime_error("there is no sound \"" + name + "\"" + ThereAre(std::views::keys(sounds)));
  return found->second;
}

double Number(const Json::Value& stroke, const char* name, double usual) {
  return stroke.Has(name) ? stroke[name].AsFloat() : usual;
}

double Strength(double seconds, double rises, double lasts) {
  if (seconds < rises) return std::pow(std::sin(seconds / rises * turn / 4), 3);
  const double over = (seconds - rises) / (lasts - rises);
  return std::exp(-3.5 * over) * (1 - over);
}

}  // namespace

void AddStroke(std::vector<float>& samples, const Json::Value& stroke, int32_t rate) {
  const Sound sound = SoundOf(stroke["sound"].Text());
  const double at = Number(stroke, "at", 0), lasts = Number(stroke, "lasts", 0),
               rises = Number(stroke, "rises", 0.004);
  const double from = Number(stroke, "from", 0), to = Number(stroke, "to", from),
               level = Number(stroke, "level", 1);
  if (at < 0 || rises <= 0 || lasts <= rises || at + lasts > 60 || from <= 0 || to <= 0)
    throw std::runtime_error("a stroke needs a pitch, and must last longer than it rises");

  const auto first = static_cast<size_t>(at * rate), count = static_cast<size_t>(lasts * rate);
  samples.resize(std::max(samples.size(), first + count));
  Source source(static_cast<uint32_t>(from * 7919 + at * 1000));
  for (size_t i = 0; i < count; ++i) {
    const double seconds = static_cast<double>(i) / rate, done = seconds / lasts;
    const double pitch = from * std::pow(to / from, std::sqrt(done)) / rate;
    samples[first + i] +=
        static_cast<float>((source.*sound)(pitch, done) * level * Strength(seconds, rises, lasts));
  }
}
