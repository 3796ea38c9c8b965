#include "engine/base/Random.h"

namespace {

uint32_t seedNow = 1;
uint64_t state = 1;

// SplitMix64: small, quick, and good enough for sparks.
uint32_t Next() {
  uint64_t z = state += 0x9E3779B97F4A7C15;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return static_cast<uint32_t>((z ^ (z >> 31)) >> 32);
}

}  // namespace

void Random::SetSeed(uint32_t seed) {
  state = seedNow = seed;
}
uint32_t Random::Seed() {
  return seedNow;
}
float Random::Value() {
  return static_cast<float>(Next() >> 8) / 16777215.0f;
}

int32_t Random::Range(int32_t low, int32_t high) {
  if (high <= low) return low;
  const auto span = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
  return static_cast<int32_t>(low + static_cast<int64_t>(Next() * span >> 32));
}

float Random::Range(float low, float high) {
  return low + (high - low) * Value();
}

Vec2 Random::InsideCircle() {
  Vec2 point;
  do {
    point = {Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
  } while (glm::dot(point, point) > 1);
  return point;
}

Vec3 Random::InsideSphere() {
  Vec3 point;
  do {
    point = {Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
  } while (glm::dot(point, point) > 1);
  return point;
}
