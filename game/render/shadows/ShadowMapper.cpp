#include "game/render/shadows/ShadowMapper.h"

#include "engine/base/Bin.h"
#include "engine/objects/References.h"
#include "game/render/Body.h"
#include "game/render/ShaderHelper.h"

namespace {

const Json::Registered<ShadowMapper> mapper;
const Json::Registered<ShadowCaster> caster;
const Json::Registered<ShadowReceiver> receiver;

constexpr Color nothingBefore{1, 1, 1, 1};

Ref<ShadowMapper> MapperOf(const Camera* camera) {
  const Ref<ShadowMapper> found = camera ? camera->Owner().Get<ShadowMapper>() : nullptr;
  return found && found->On() ? found : nullptr;
}

}  // namespace

// --- the light

void ShadowMapper::Describe(Type<ShadowMapper>& type) {
  type.Base<Component>();
  JSON_FIELDS(ShadowMapper, shadowMapResolution, lightDirection, orthoCamAdjustment);
  type.Operation("OnQualitySettingsChanged", &ShadowMapper::OnQualitySettingsChanged);
}

void ShadowMapper::RegisterShadowCaster(ShadowCaster& caster) {
  if (std::ranges::find(_shadowCasters, &caster) == _shadowCasters.end())
    _shadowCasters.emplace_back(&caster);
}

void ShadowMapper::RemoveShadowCaster(ShadowCaster& caster) {
  if (std::erase(_shadowCasters, &caster) > 0 && _shadowCasters.empty() && _rt)
    _rt->ClearBuffers(nothingBefore);
}

void ShadowMapper::OnQualitySettingsChanged(Ref<IQualitySettings> qualitySettings) {
  if (qualitySettings->GetExtra(QualitySetting::PROP_EXTRA_SHADOWS) == 0) SetEnabled(false);
}

void ShadowMapper::OnSwitchedOff() {
  _rt.reset();
  if (_shadowCamera) Object::Destroy(&_shadowCamera->Owner());
}

void ShadowMapper::RepositionShadowCameraForCasters() {
  Bounds bounds;
  for (const Ref<ShadowCaster>& caster : _shadowCasters) bounds.Grow(caster->WorldSpaceBounds());
  const float radius = Length(bounds.Size()) / 2, distance = radius * 2;
  const Vec3 light = Normalize(lightDirection);
  _shadowCamera->Owner().SetRotation(LookRotation(light));
  _shadowCamera->Owner().SetPosition(bounds.Center() - light * distance);
  _shadowCamera->orthographicSize = radius + orthoCamAdjustment;
  _shadowCamera->farPlane = distance * 4;  // receivers may be far behind the casters
}

// Receivers use the picture that was finished last time.
void ShadowMapper::OnLateFrame() {
  std::erase(_shadowCasters, nullptr);
  if (!std::exchange(_skipFrame, !_skipFrame) || _shadowCasters.empty() || !Graphics::DrawsFrames()) return;
  if (!_shadowCamera) {
    _shadowCamera = &Object::Create("ShadowMapping Camera")->Add<Camera>();
    _shadowCamera->SetEnabled(false);
    _shadowCamera->orthographic = true;
    _shadowCamera->aspect = 1;
    _shadowCamera->clear = CameraClear::Color;
    _shadowCamera->background = nothingBefore;
  }
  if (!_rt) {
    _rt.emplace(shadowMapResolution, shadowMapResolution, PixelFormat::Rgba8, true);
    _rt->ClearBuffers(nothingBefore);
  }
  RepositionShadowCameraForCasters();
  _rt->Flip();

  std::vector<Ref<Renderer>> casting;
  for (const Ref<ShadowCaster>& caster : _shadowCasters)
    casting.insert(casting.end(), caster->Renderers().begin(), caster->Renderers().end());
  _shadowCamera->target = &_rt->FrontBuffer();
  _shadowCamera->RenderOnly(casting, Shader::Find("Vantor/Rendering/Write Depth"));
  _shadowCamera->target = nullptr;

  if (!BaseImageEffect::CheckMaterialAndShader(
          _blurMaterial, Shader::Find("Vantor/Rendering/Gaussian Blur Horizontal Vertical"))) {
    return;
  }
  const RenderTexture::Borrowed half =
      RenderTexture::Borrow(shadowMapResolution / 2, shadowMapResolution / 2);
  FullScreen::Draw(_rt->FrontBuffer(), half.get(), *_blurMaterial, 0);
  FullScreen::Draw(*half, &_rt->FrontBuffer(), *_blurMaterial, 1);
}

void ShadowMapper::Light(Material& shadow) {
  if (!_shadowCamera || !_rt) return;
  const Mat4 view = _shadowCamera->WorldToCamera();
  shadow.SetTexture("_LightDepthTexture", &_rt->BackBuffer());
  shadow.SetMatrix("_LightMV", view);
  shadow.SetMatrix("_LightMVP", _shadowCamera->Projection() * view);
  shadow.SetFloat("_LightInverseFarPlane", 1 / _shadowCamera->farPlane);
}

// --- casters

void ShadowCaster::OnCreated() {
  _renderers = Body::Of(Owner());
}

Bounds ShadowCaster::WorldSpaceBounds() const {
  return Body::BoundsOf(_renderers);
}

void ShadowCaster::OnWillBeDrawn() {
  const Ref<ShadowMapper> found = MapperOf(Camera::Current());
  if (!found || std::ranges::find(_mappers, found) != _mappers.end()) return;
  _mappers.push_back(found);
  found->RegisterShadowCaster(*this);
}

void ShadowCaster::OnDestroyed() {
  for (const Ref<ShadowMapper>& mapper : _mappers) {
    if (mapper) mapper->RemoveShadowCaster(*this);
  }
}

// --- receivers

void ShadowReceiver::Describe(Type<ShadowReceiver>& type) {
  type.Base<Component>();
  type.Field("shadowMaterial", &ShadowReceiver::shadowMaterial);
}

void ShadowReceiver::OnWillBeDrawn() {
  const Camera* camera = Camera::Current();
  if (!On() || !camera || !camera->Owner().Get<ShadowMapper>()) return;
  const Ref<ShadowMapper> found = MapperOf(camera);
  if (!found) return OnSwitchedOff();
  if (!_shadow) {
    _shadow = shadowMaterial ? std::make_unique<Material>(*shadowMaterial)
                             : std::make_unique<Material>(Shader::Find("Vantor/Rendering/ShadowMapping"));
    _renderers = Body::Of(Owner());
    ShaderHelper::AddMaterialToRenderers(_renderers, _shadow.get());
  }
  found->Light(*_shadow);
}

// A camera that is drawing right now may still need the material.
void ShadowReceiver::OnSwitchedOff() {
  if (!_shadow) return;
  ShaderHelper::RemoveMaterialFromRenderers(_renderers, _shadow.get());
  _renderers.clear();
  Bin::Add(std::move(_shadow));
}
