#include "game/tutorial/cutscenes/StageLight.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/World.h"

static const Json::Registered<StageLight> registered;

void StageLight::Describe(Type<StageLight>& type) {
  type.Base<Component>();
  JSON_FIELDS(StageLight, scale);
}

void StageLight::OnSwitchedOn() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Object& eye = camera->Owner();
  const Quat turned = Inverse(eye.Rotation());
  // At this distance from a camera, the figures would be as tall as they are on the screen.
  const Vec3 stage(0, 0, 1 / (scale * std::tan(Radians(camera->fieldOfView / 2))));

  const std::vector<Ref<Light>> lights = World::FindAll<Light>();
  _copies = Object::Create("Copies", &Owner());
  if (const Ref<Atmosphere> air = Atmosphere::Of(Layers::Default)) {
    auto& copy = _copies->Add<Atmosphere>();
    copy.skyLight = air->skyLight;
    copy.groundLight = air->groundLight;
    copy.rim = air->rim;
    copy.layers = Layers::Mask(Layers::UI);
  }
  for (const Ref<Light>& light : lights) {
    if (!light->layers.Has(Layers::Default)) continue;
    if (light->layers.Has(Layers::UI)) _originals.push_back(light);
    light->layers.bits &= ~Layers::Mask(Layers::UI);  // the copy lights the widgets instead
    const Ref<Object> place = Object::Create("Light", _copies);
    place->SetPosition((turned * (light->Owner().Position() - eye.Position()) - stage) * scale);
    place->SetRotation(turned * light->Owner().Rotation());
    auto& copy = place->Add<Light>();
    copy.kind = light->kind;
    copy.color = light->color;
    copy.intensity = light->intensity;
    copy.range = light->range * scale;
    copy.layers = Layers::Mask(Layers::UI);
  }
}

void StageLight::OnSwitchedOff() {
  Object::Destroy(_copies);
  _copies = nullptr;
  for (const Ref<Light>& light : std::exchange(_originals, {})) {
    if (light) light->layers.bits |= Layers::Mask(Layers::UI);
  }
}
