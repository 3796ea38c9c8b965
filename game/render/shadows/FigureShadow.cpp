#include "game/render/shadows/FigureShadow.h"

#include "engine/objects/World.h"
#include "game/render/Body.h"
#include "game/render/shadows/BlobShadow.h"
#include "game/render/shadows/ShadowSlot.h"
#include "game/render/shadows/SphereShadow.h"

static const Json::Registered<ShadowConfig> registeredConfig;

void ShadowConfig::Describe(Type<ShadowConfig>& type) {
  type.Base<Component>();
  JSON_FIELDS(ShadowConfig, shadowColor);
}

void FigureShadow::Describe(Type<FigureShadow>& type) {
  type.Base<Component>();
  JSON_FIELDS(FigureShadow, shadowColor);
  type.Operation("SetShadowVisible", &FigureShadow::SetShadowVisible);
}

void FigureShadow::Add(Object& figure, int32_t shadows) {
  if (shadows == 1) figure.Add<BlobShadow>().Setup();
  if (shadows == 2) figure.Add<SphereShadow>().SetupSphereOccluders();
  if (shadows == 3) figure.Add<ShadowSlot>().SetupShadowSlot();
}

void FigureShadow::TakeOver() {
  for (const Ref<Renderer>& renderer : Owner().GetAllInTree<Renderer>(true)) {
    renderer->castsShadows = false;
    if (renderer->Owner().Name() == Body::Contact) renderer->Owner().SetActive(false);
  }
  if (const Ref<ShadowConfig> config = World::FindFirst<ShadowConfig>()) shadowColor = config->shadowColor;

  constexpr float step = 0.00001f, highest = 0.001f;
  static float lastLift = step;
  _lift = lastLift = std::fmod(lastLift + step, highest);
}

void FigureShadow::Draw(Mesh& mesh, Vec3 position, Quat rotation, Vec3 scale, Material& material,
                        float opacity) {
  static const PropertyName color("_Color");
  _props.SetColor(color, {shadowColor.r, shadowColor.g, shadowColor.b, shadowColor.a * opacity});
  DrawOnce::Mesh(&mesh, Trs(position + Vec3(0, _lift, 0), rotation, scale), &material, Owner().Layer(),
                 nullptr, 0, &_props);
}
