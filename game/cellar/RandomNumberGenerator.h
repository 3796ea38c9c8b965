#pragma once

#include "engine/base/Math.h"

// Random numbers for everything that must come out the same on every device, above all for battles. With the
// same seed, a generator gives the same sequence everywhere.
class IRandomNumberGenerator {
 public:
  virtual ~IRandomNumberGenerator() = default;

  virtual int32_t Seed() const = 0;
  virtual void SetSeed(int32_t seed) = 0;

  virtual int32_t Rand() = 0;                                  // never negative
  virtual float RandFloat() = 0;                               // 0 to 1, both included
  virtual int32_t Range(int32_t lowest, int32_t highest) = 0;  // highest excluded
  virtual float Range(float lowest, float highest) = 0;        // both included
  virtual Vec3 InsideUnitSphere() = 0;
  virtual Vec3 OnUnitSphere() = 0;
  virtual Vec2 InsideUnitCircle() = 0;
};

enum class RandomNumberGeneratorType : int32_t { Engine = 0, System = 1, Static = 2, MersenneTwister = 3 };

class RandomNumberGeneratorFactory {
 public:
  // Null for an unknown type.
  static std::unique_ptr<IRandomNumberGenerator> CreateRandomNumberGenerator(RandomNumberGeneratorType type);
};

// Derives ranges and directions from the numbers of a generator.
class AbstractRandomNumberGenerator : public IRandomNumberGenerator {
 public:
  // If there is nothing between the limits, these return the lower one and draw no number.
  int32_t Range(int32_t lowest, int32_t highest) override;
  float Range(float lowest, float highest) override;

  // All three return points on the rim, even those that say "inside".
  Vec3 InsideUnitSphere() override;
  Vec3 OnUnitSphere() override;
  Vec2 InsideUnitCircle() override;
};

// MT19937: the generator that the game uses.
class MersenneTwisterNumberGenerator final : public AbstractRandomNumberGenerator {
 public:
  MersenneTwisterNumberGenerator();  // seeded with the time

  int32_t Seed() const override { return _seed; }
  void SetSeed(int32_t seed) override;
  int32_t Rand() override { return static_cast<int32_t>(GenRand() & 0x7FFFFFFF); }
  float RandFloat() override;

  uint32_t GenRand();
  void InitByArray(std::span<const uint32_t> key);

 private:
  static constexpr size_t N = 624;
  static constexpr size_t M = 397;

  void InitGenRand(uint32_t seed);
  void NextState();

  std::array<uint32_t, N> _state;
  size_t _left = 1;  // numbers until the next state, including the next number
  size_t _next = 0;
  int32_t _seed = 0;
};
