#include "engine/drawing/Light.h"

#include "engine/drawing/Quality.h"
#include "engine/drawing/SunShadows.h"
#include "engine/objects/References.h"

namespace {

const Json::Registered<Light> light;
const Json::Registered<Atmosphere> atmosphere;

std::vector<Light*> lights;  // those that are on, in the order of switching on
std::vector<Atmosphere*> airs;

Vec4 Scaled(Color color, float strength = 1) {
  return {color.r * strength, color.g * strength, color.b * strength, color.a};
}

}  // namespace

void Light::Describe(Type<Light>& type) {
  type.Base<Component>();
  type.Field("kind", &Light::kind);
  type.Field("color", &Light::color);
  type.Field("intensity", &Light::intensity);
  type.Field("range", &Light::range);
  type.Field("layers", &Light::layers);
}

void Atmosphere::Describe(Type<Atmosphere>& type) {
  type.Base<Component>();
  type.Field("skyLight", &Atmosphere::skyLight);
  type.Field("groundLight", &Atmosphere::groundLight);
  type.Field("rim", &Atmosphere::rim);
  type.Field("fog", &Atmosphere::fog);
  type.Field("fogBegin", &Atmosphere::fogBegin);
  type.Field("fogEnd", &Atmosphere::fogEnd);
  type.Field("fogFloor", &Atmosphere::fogFloor);
  type.Field("fogCeiling", &Atmosphere::fogCeiling);
  type.Field("layers", &Atmosphere::layers);
  type.Field("sky", &Atmosphere::sky);
}

void Light::OnSwitchedOn() {
  lights.push_back(this);
}
void Light::OnSwitchedOff() {
  std::erase(lights, this);
}
void Atmosphere::OnSwitchedOn() {
  airs.push_back(this);
}
void Atmosphere::OnSwitchedOff() {
  std::erase(airs, this);
}

Ref<Atmosphere> Atmosphere::Of(int32_t layer) {
  for (Atmosphere* air : airs) {
    if (air->layers.Has(layer)) return air;
  }
  return nullptr;
}

LightBlock Atmosphere::For(int32_t layer, Vec3 viewer) {
  LightBlock block;
  const Ref<Atmosphere> air = Of(layer);
  static const Atmosphere daylight;
  const Atmosphere& values = air ? *air : daylight;
  block.ambientSky = Scaled(values.skyLight);
  block.ambientGround = Scaled(values.groundLight);
  block.rimColor = Scaled(values.rim, values.rim.a);
  block.fogColor = Scaled(values.fog);
  const auto part = [](float from, float to) { return to > from ? 1 / (to - from) : 0; };
  block.fogRange = {values.fogBegin, part(values.fogBegin, values.fogEnd), values.fogCeiling,
                    part(values.fogFloor, values.fogCeiling)};

  bool sun = false;
  std::vector<std::pair<float, const Light*>> lamps;
  for (const Light* found : lights) {
    if (!found->layers.Has(layer)) continue;
    if (found->kind == LightKind::Point) {
      lamps.emplace_back(glm::distance(found->Owner().Position(), viewer) - found->range, found);
    } else if (!std::exchange(sun, true)) {
      const Ref<SunShadows> shadows = found->Owner().Get<SunShadows>();
      block.sunDirection = Vec4(-found->Owner().Forward(), shadows && shadows->AreCast());
      block.sunColor = Scaled(found->color, found->intensity);
    }
  }
  if (!sun) {
    block.sunDirection = Vec4(glm::normalize(Vec3(0.4f, 0.8f, -0.45f)), 0);
    block.sunColor = Vec4(0.9f, 0.85f, 0.78f, 1);
  }
  const int32_t most = std::min(Quality::Now().pixelLights, LightBlock::Points);
  std::ranges::stable_sort(lamps, {}, &std::pair<float, const Light*>::first);
  for (size_t i = 0; i < std::min<size_t>(lamps.size(), most); ++i) {
    const Light& lamp = *lamps[i].second;
    block.pointPosition[i] = Vec4(lamp.Owner().Position(), 1 / std::max(lamp.range, 0.001f));
    block.pointColor[i] = Scaled(lamp.color, lamp.intensity);
  }
  return block;
}
