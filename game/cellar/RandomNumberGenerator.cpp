#include "game/cellar/RandomNumberGenerator.h"

#include <random>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"

namespace {

constexpr float fullTurn = 6.2831855f;

// The system's tick count: the program seeds the engine with it. Tests do not, and so they are repeatable.
int32_t TimeSeed() {
  return static_cast<int32_t>(Random::Seed() + Clock::Milliseconds());
}

// Draws from the engine's only generator, so all of these share one seed.
class EngineRandomNumberGenerator final : public IRandomNumberGenerator {
 public:
  int32_t Seed() const override { return static_cast<int32_t>(Random::Seed()); }
  void SetSeed(int32_t seed) override { Random::SetSeed(static_cast<uint32_t>(seed)); }
  int32_t Rand() override {
    constexpr double limit = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::min(Random::Value() * 2147483648.0, limit));
  }
  float RandFloat() override { return Random::Value(); }
  int32_t Range(int32_t lowest, int32_t highest) override { return Random::Range(lowest, highest); }
  float Range(float lowest, float highest) override { return Random::Range(lowest, highest); }
  Vec3 InsideUnitSphere() override { return Random::InsideSphere(); }
  Vec3 OnUnitSphere() override { return Normalize(Random::InsideSphere()); }
  Vec2 InsideUnitCircle() override { return Random::InsideCircle(); }
};

class SystemRandomNumberGenerator final : public AbstractRandomNumberGenerator {
 public:
  SystemRandomNumberGenerator() { SystemRandomNumberGenerator::SetSeed(TimeSeed()); }
  int32_t Seed() const override { return _seed; }
  void SetSeed(int32_t seed) override {
    _seed = seed;
    _rand.seed(static_cast<uint32_t>(seed));
  }
  int32_t Rand() override { return static_cast<int32_t>(_rand() & 0x7FFFFFFF); }
  float RandFloat() override { return static_cast<float>(std::generate_canonical<double, 53>(_rand)); }

 private:
  int32_t _seed = 0;
  std::default_random_engine _rand;
};

// Always gives the same number, for a battle that must have a certain course.
class StaticRandomNumberGenerator final : public AbstractRandomNumberGenerator {
 public:
  int32_t Seed() const override { return _rand; }
  void SetSeed(int32_t seed) override { _rand = seed; }
  int32_t Rand() override { return _rand; }
  float RandFloat() override { return Clamp01(static_cast<float>(_rand) * 0.01f); }
  int32_t Range(int32_t lowest, int32_t highest) override {
    return highest == lowest ? lowest
                             : lowest + static_cast<int32_t>(int64_t{_rand} % (int64_t{highest} - lowest));
  }
  float Range(float lowest, float highest) override { return lowest + (highest - lowest) * RandFloat(); }

 private:
  int32_t _rand = 0;
};

}  // namespace

std::unique_ptr<IRandomNumberGenerator> RandomNumberGeneratorFactory::CreateRandomNumberGenerator(
    RandomNumberGeneratorType type) {
  switch (type) {
    case RandomNumberGeneratorType::Engine:
      return std::make_unique<EngineRandomNumberGenerator>();
    case RandomNumberGeneratorType::System:
      return std::make_unique<SystemRandomNumberGenerator>();
    case RandomNumberGeneratorType::Static:
      return std::make_unique<StaticRandomNumberGenerator>();
    case RandomNumberGeneratorType::MersenneTwister:
      return std::make_unique<MersenneTwisterNumberGenerator>();
  }
  return nullptr;
}

int32_t AbstractRandomNumberGenerator::Range(int32_t lowest, int32_t highest) {
  if (lowest >= highest) return lowest;
  return static_cast<int32_t>(lowest + Rand() % (int64_t{highest} - lowest));
}

float AbstractRandomNumberGenerator::Range(float lowest, float highest) {
  return lowest < highest ? lowest + (highest - lowest) * RandFloat() : lowest;
}

Vec3 AbstractRandomNumberGenerator::InsideUnitSphere() {
  const float theta = Range(0.0f, fullTurn);
  const float phi = Range(0.0f, fullTurn);
  return {std::sin(phi) * std::cos(theta), std::sin(phi) * std::sin(theta), std::cos(phi)};
}

Vec3 AbstractRandomNumberGenerator::OnUnitSphere() {
  const float x = Range(-1.0f, 1.0f);
  const float y = Range(-1.0f, 1.0f);
  const float z = Range(-1.0f, 1.0f);
  return Normalize({x, y, z});
}

Vec2 AbstractRandomNumberGenerator::InsideUnitCircle() {
  const float theta = Range(0.0f, fullTurn);
  return {std::cos(theta), std::sin(theta)};
}

MersenneTwisterNumberGenerator::MersenneTwisterNumberGenerator() {
  SetSeed(TimeSeed());
}

void MersenneTwisterNumberGenerator::SetSeed(int32_t seed) {
  _seed = seed;
  InitGenRand(static_cast<uint32_t>(seed));
}

float MersenneTwisterNumberGenerator::RandFloat() {
  return static_cast<float>(Rand()) * 0x1p-31f;
}

void MersenneTwisterNumberGenerator::InitGenRand(uint32_t seed) {
  _state[0] = seed;
  for (uint32_t i = 1; i < N; ++i) _state[i] = 1812433253u * (_state[i - 1] ^ (_state[i - 1] >> 30)) + i;
  _left = 1;
}

void MersenneTwisterNumberGenerator::InitByArray(std::span<const uint32_t> key) {
  InitGenRand(19650218);
  size_t i = 1;
  const auto mix = [&](uint32_t factor) {
    return _state[i] ^ ((_state[i - 1] ^ (_state[i - 1] >> 30)) * factor);
  };
  const auto advance = [&] {
    if (++i < N) return;
    _state[0] = _state[N - 1];
    i = 1;
  };
  for (size_t step = 0, j = 0; step < std::max(N, key.size()); ++step, j = (j + 1) % key.size()) {
    _state[i] = mix(1664525) + key[j] + static_cast<uint32_t>(j);
    advance();
  }
  for (size_t step = 1; step < N; ++step) {
    _state[i] = mix(1566083941) - static_cast<uint32_t>(i);
    advance();
  }
  _state[0] = 0x80000000;
}

void MersenneTwisterNumberGenerator::NextState() {
  for (size_t i = 0; i < N; ++i) {
    const uint32_t following = _state[(i + 1) % N];
    const uint32_t mixed = (_state[i] & 0x80000000) | (following & 0x7FFFFFFF);
    _state[i] = _state[(i + M) % N] ^ (mixed >> 1) ^ (following & 1 ? 0x9908B0DF : 0);
  }
  _left = N;
  _next = 0;
}

uint32_t MersenneTwisterNumberGenerator::GenRand() {
  if (--_left == 0) NextState();
  uint32_t y = _state[_next++];
  y ^= y >> 11;
  y ^= (y << 7) & 0x9D2C5680;
  y ^= (y << 15) & 0xEFC60000;
  return y ^ (y >> 18);
}
