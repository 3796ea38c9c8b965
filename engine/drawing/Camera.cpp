#include "engine/drawing/Camera.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/StillView.h"
#include "engine/objects/References.h"
#include "engine/objects/World.h"

namespace {

const Json::Registered<Camera> registered;

std::vector<Camera*> on;
Camera* current = nullptr;

// The world has z forward; the device wants cameras that look along -z.
Mat4 Flipped(const Mat4& toCamera) {
  Mat4 flipped = toCamera;
  for (int column = 0; column < 4; ++column) flipped[column][2] = -flipped[column][2];
  return flipped;
}

const Mesh& SkyBox() {
  static Mesh* made = nullptr;
  if (made) return *made;
  made = new Mesh;
  Mesh& box = *made;
  std::vector<Vec3> corners;
  for (int i = 0; i < 8; ++i) corners.emplace_back(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
  box.SetPositions(std::move(corners));
  box.SetTriangles({0, 1, 3, 3, 2, 0, 4, 6, 7, 7, 5, 4, 0, 4, 5, 5, 1, 0,
                    2, 3, 7, 7, 6, 2, 0, 2, 6, 6, 4, 0, 1, 5, 7, 7, 3, 1});
  return box;
}

}  // namespace

void Camera::Describe(Type<Camera>& type) {
  type.Base<Component>();
  type.Field("fieldOfView", &Camera::fieldOfView);
  type.Field("nearPlane", &Camera::nearPlane);
  type.Field("farPlane", &Camera::farPlane);
  type.Field("orthographic", &Camera::orthographic);
  type.Field("orthographicSize", &Camera::orthographicSize);
  type.Field("aspect", &Camera::aspect);
  type.Field("depth", &Camera::depth);
  type.Field("cullingMask", &Camera::cullingMask);
  type.Field("eventMask", &Camera::eventMask);
  type.Field("clear", &Camera::clear);
  type.Field("background", &Camera::background);
  type.Field("area", &Camera::area);
}

void Camera::OnSwitchedOn() {
  static const bool once = [] {
    World::OnStep(Step::Draw, Action<>(&Camera::DrawAll));
    return true;
  }();
  static_cast<void>(once);
  on.push_back(this);
}

void Camera::OnSwitchedOff() {
  std::erase(on, this);
}

std::vector<Camera*> Camera::All() {
  std::vector<Camera*> sorted = on;
  std::ranges::stable_sort(sorted, {}, &Camera::depth);
  return sorted;
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : on) {
    if (camera->Owner().Tag() == "MainCamera") return camera;
  }
  return nullptr;
}

Camera* Camera::Current() {
  return current;
}

void Camera::DrawAll() {
  if (!Graphics::DrawsFrames()) return DrawOnce::Clear();
  for (Camera* camera : All()) {
    const Ref<Camera> alive = camera;
    if (!alive || !camera->On()) continue;
    Guarded([&] { camera->Render(); }, [&] { return "camera " + (alive ? camera->Owner().Path() : ""); });
  }
  Renderer::EndFrame();
  DrawOnce::Clear();
}

void Camera::CopySettings(const Camera& other) {
  fieldOfView = other.fieldOfView;
  nearPlane = other.nearPlane;
  farPlane = other.farPlane;
  orthographic = other.orthographic;
  orthographicSize = other.orthographicSize;
  aspect = other.aspect;
  depth = other.depth;
  cullingMask = other.cullingMask;
  eventMask = other.eventMask;
  clear = other.clear;
  background = other.background;
  area = other.area;
  target = other.target;
  _projection = other._projection;
  Owner().SetPosition(other.Owner().Position());
  Owner().SetRotation(other.Owner().Rotation());
}

void Camera::SetReplacement(Ref<Shader> shader, std::string tag) {
  _replacement = std::move(shader);
  _replacementTag = std::move(tag);
}

// --- where things are

Mat4 Camera::WorldToCamera() const {
  const glm::mat3 turn = glm::transpose(glm::mat3_cast(Owner().Rotation()));
  Mat4 toCamera(turn);
  toCamera[3] = Vec4(turn * -Owner().Position(), 1);
  return Flipped(toCamera);
}

int32_t Camera::PixelWidth() const {
  return std::max(1, RoundToInt(area.w * static_cast<float>(target ? target->Width() : Graphics::Width())));
}

int32_t Camera::PixelHeight() const {
  return std::max(1, RoundToInt(area.h * static_cast<float>(target ? target->Height() : Graphics::Height())));
}

float Camera::Aspect() const {
  return aspect > 0 ? aspect : static_cast<float>(PixelWidth()) / static_cast<float>(PixelHeight());
}

Mat4 Camera::Projection() const {
  if (_projection) return *_projection;
  const float wide = Aspect();
  const float deep = std::max(farPlane - nearPlane, 0.0001f);
  Mat4 projection(0);
  if (orthographic) {
    projection[0][0] = 1 / (orthographicSize * wide);
    projection[1][1] = 1 / orthographicSize;
    projection[2][2] = -2 / deep;
    projection[3][2] = -(farPlane + nearPlane) / deep;
    projection[3][3] = 1;
  } else {
    const float steep = 1 / std::tan(glm::radians(std::clamp(fieldOfView, 0.01f, 179.0f)) / 2);
    projection[0][0] = steep / wide;
    projection[1][1] = steep;
    projection[2][2] = -(farPlane + nearPlane) / deep;
    projection[2][3] = -1;
    projection[3][2] = -2 * farPlane * nearPlane / deep;
  }
  return projection;
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
  const Vec4 seen = WorldToCamera() * Vec4(world, 1);
  const Vec4 clip = Projection() * seen;
  const float w = clip.w == 0 ? 1 : clip.w;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 viewport) const {
  const Mat4 p = Projection();
  const float z = -viewport.z;
  const float w = p[2][3] * z + p[3][3];
  const Vec3 seen(((viewport.x * 2 - 1) * w - p[2][0] * z - p[3][0]) / p[0][0],
                  ((viewport.y * 2 - 1) * w - p[2][1] * z - p[3][1]) / p[1][1], viewport.z);
  return Owner().Position() + Owner().Rotation() * seen;
}

Vec3 Camera::ScreenToViewport(Vec3 screen) const {
  const auto width = static_cast<float>(target ? target->Width() : Graphics::Width());
  const auto height = static_cast<float>(target ? target->Height() : Graphics::Height());
  return {(screen.x / width - area.x) / area.w, (screen.y / height - area.y) / area.h, screen.z};
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
  const Vec3 viewport = WorldToViewport(world);
  const auto width = static_cast<float>(target ? target->Width() : Graphics::Width());
  const auto height = static_cast<float>(target ? target->Height() : Graphics::Height());
  return {(viewport.x * area.w + area.x) * width, (viewport.y * area.h + area.y) * height, viewport.z};
}

Vec3 Camera::ScreenToWorld(Vec3 screen) const {
  return ViewportToWorld(ScreenToViewport(screen));
}

Ray Camera::ScreenToRay(Vec2 screen) const {
  return ViewportToRay(Vec2(ScreenToViewport(Vec3(screen, 0))));
}

Ray Camera::ViewportToRay(Vec2 viewport) const {
  const Vec3 begin = ViewportToWorld(Vec3(viewport, nearPlane));
  return {begin, Normalize(ViewportToWorld(Vec3(viewport, nearPlane + 1)) - begin)};
}

bool Camera::Sees(const Bounds& bounds) const {
  return _frustum.Meets(bounds);
}

float Camera::DistanceTo(Vec3 world) const {
  return glm::dot(world - _eye, _forward);
}

// --- drawing

// If fewer pixels are enough for the world, it is drawn on a smaller picture, which is then stretched. The
// widgets are drawn over it with all pixels.
void Camera::Render() {
  const bool mayStretch = ShowsWorld() && !_replacement && Quality::Now().samples == 0;
  const float part = mayStretch ? Graphics::PartForWorld() : 1;
  if (part == 1) return RenderWith(_replacement, _replacementTag);
  const auto borrow = [part](bool withDepth) {
    return RenderTexture::Borrow(RoundToInt(part * static_cast<float>(Graphics::Width())),
                                 RoundToInt(part * static_cast<float>(Graphics::Height())),
                                 PixelFormat::Rgba8, withDepth);
  };
  RenderTexture::Borrowed world = borrow(true);
  target = world.get();
  _isStretched = true;
  Guarded([&] { RenderWith(nullptr); }, [&] { return "camera " + Owner().Path(); });
  _isStretched = false;
  target = nullptr;
  if (Quality::Now().filtersEdges) {
    RenderTexture::Borrowed smooth = borrow(false);
    FullScreen::Draw(*world, smooth.get(), Material(Shader::Find("Unlit/Edge Filter")));
    world = std::move(smooth);
  }
  FullScreen::Copy(*world, nullptr);
}

void Camera::RenderWith(const Ref<Shader>& replacement, const std::string& tag) {
  Camera* const outer = std::exchange(current, this);
  const auto tell = [&](auto hook) {
    for (const std::unique_ptr<Component>& component : Owner().Components()) {
      auto* hooks = component->Enabled() ? dynamic_cast<CameraHooks*>(component.get()) : nullptr;
      if (hooks) Guarded([&] { (hooks->*hook)(*this); }, [] { return std::string("a camera's hook"); });
    }
  };
  tell(&CameraHooks::OnBeforeCamera);

  const std::vector<ImageEffect*> effects = replacement ? std::vector<ImageEffect*>() : Effects();
  _marksStencil = std::ranges::any_of(effects, &ImageEffect::ReadsStencil);
  DrawScene(replacement, tag);
  if (!effects.empty()) Apply(effects);
  tell(&CameraHooks::OnAfterCamera);
  if (Quality::Now().filtersEdges && ShowsWorld() && Quality::Now().samples == 0) FilterEdges();
  current = outer;
}

void Camera::RenderOnly(const std::vector<Ref<Renderer>>& renderers, const Ref<Shader>& replacement) {
  _only = &renderers;
  RenderWith(replacement);
  _only = nullptr;
}

std::vector<ImageEffect*> Camera::Effects() const {
  std::vector<ImageEffect*> effects;
  for (const std::unique_ptr<Component>& component : Owner().Components()) {
    auto* effect = component->Enabled() ? dynamic_cast<ImageEffect*>(component.get()) : nullptr;
    if (effect && effect->ChangesImage()) effects.push_back(effect);
  }
  return effects;
}

// The scene was drawn directly on the target, with all its samples, and its depths stay there.
void Camera::Apply(const std::vector<ImageEffect*>& effects) {
  const uint32_t wanted = target ? target->Target() : 0;
  const RenderTexture::Borrowed scene =
      RenderTexture::Borrow(PixelWidth(), PixelHeight(), PixelFormat::Rgba8, _marksStencil);
  const uint32_t copy = scene->Target();
  SetTarget(wanted);
  Graphics::CopyDrawnOn(copy, _marksStencil);
  RenderTexture::Borrowed last;
  for (ImageEffect* effect : effects) {
    RenderTexture::Borrowed next = RenderTexture::Borrow(PixelWidth(), PixelHeight());
    const auto apply = [&] {
      effect->OnImage({last ? *last : *scene, *next, *scene});
      last = std::move(next);
    };
    Guarded(apply, [] { return std::string("an image effect"); });
  }
  SetTarget(wanted);
  if (last) FullScreen::CopyHere(*last);
}

void Camera::SetTarget(uint32_t into) const {
  const auto width = static_cast<float>(target ? target->Width() : Graphics::Width());
  const auto height = static_cast<float>(target ? target->Height() : Graphics::Height());
  Graphics::SetTarget(into, RoundToInt(area.x * width), RoundToInt(area.y * height), PixelWidth(),
                      PixelHeight());
}

void Camera::SetBlock(int32_t width, int32_t height) {
  CameraBlock block;
  block.view = WorldToCamera();
  block.projection = Projection();
  block.viewProjection = block.projection * block.view;
  block.position = Vec4(Owner().Position(), 1);
  block.screen = Vec4(width, height, 1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height));
  // Clouds jump when this starts again, once in an evening. With larger numbers, they would move in steps.
  const auto time = static_cast<float>(std::fmod(Clock::Time(), 16384));
  block.time = Vec4(time, std::sin(time), std::cos(time), Clock::FrameTime());
  Graphics::SetBlock(0, std::as_bytes(std::span(&block, 1)));
}

void Camera::DrawScene(const Ref<Shader>& replacement, const std::string& tag) {
  // Collecting the visible things may render other cameras, so the target is set afterwards, and each camera
  // that draws inside another one has its own list. Lists are kept for the next frame.
  static std::vector<std::unique_ptr<DrawList>> spare;
  std::unique_ptr<DrawList> list = spare.empty() ? std::make_unique<DrawList>() : std::move(spare.back());
  if (!spare.empty()) spare.pop_back();
  Collect(*list, clear == CameraClear::Sky && !replacement);

  std::array<std::optional<LightBlock>, 32> known;
  const Lights lights = [&](int32_t layer) {
    if (!known.at(layer)) known.at(layer) = Atmosphere::For(layer, _eye);
    return *known.at(layer);
  };
  const auto background = clear == CameraClear::Depth ? std::nullopt : std::optional(this->background);
  const uint32_t into = target ? target->Target() : 0;
  SetTarget(into);
  StillPicture* const kept = Still(replacement);
  const auto draw = [&](const RenderTexture& picture, DrawList& things) {
    picture.Clear(background, true);
    Run(things, lights, replacement, tag);
  };
  if (kept && kept->Fill({.view = Projection() * WorldToCamera(),
                          .target = into,
                          .width = PixelWidth(),
                          .height = PixelHeight(),
                          .format = target ? target->Format() : PixelFormat::Rgba8,
                          .light = lights,
                          .draw = draw},
                         *list)) {
    SetTarget(into);
  } else if (clear != CameraClear::Nothing) {
    Graphics::Clear(background, true);
  }
  Run(*list, lights, replacement, tag);
  spare.push_back(std::move(list));
}

bool Camera::ShowsWorld() const {
  return !target && !orthographic && area == Rect{0, 0, 1, 1} &&
         (clear == CameraClear::Sky || clear == CameraClear::Color);
}

// A picture with several samples per pixel cannot be put together from others.
StillPicture* Camera::Still(const Ref<Shader>& replacement) {
  if (target && !_isStretched) return still.get();
  if (!(ShowsWorld() || _isStretched) || replacement || _only || _marksStencil || Quality::Now().samples > 0)
    return nullptr;
  if (!still) still = std::make_shared<StillView>();
  return still.get();
}

void Camera::Collect(DrawList& list, bool withSky) {
  _eye = Owner().Position();
  _forward = Owner().Forward();
  _frustum = Frustum(Projection() * WorldToCamera());
  list.Clear();
  if (_only) {
    for (const Ref<Renderer>& renderer : *_only) {
      if (renderer && renderer->On()) renderer->Collect(*this, list);
    }
    return;
  }
  Drawable::CollectAll(*this, list);
  const Ref<Atmosphere> air = withSky ? Atmosphere::Of(Owner().Layer()) : nullptr;
  if (!air || !air->sky) return;
  DrawCall sky;
  sky.mesh = &SkyBox();
  sky.material = air->sky.Get();
  sky.place[3] = Vec4(_eye, 1);
  list.Add(sky);
}

void Camera::Run(DrawList& list, const Lights& lights, const Ref<Shader>& replacement,
                 const std::string& tag) {
  if (_marksStencil) list.MarkStencil();
  list.Sort();
  SetBlock(PixelWidth(), PixelHeight());
  const auto smooth = [this] { FilterEdges(); };
  const bool isRough = Quality::Now().filtersEdges && Quality::Now().samples == 0 && !target && !replacement;
  list.Run(Projection() * WorldToCamera(), lights, replacement, tag,
           isRough ? std::function<void()>(smooth) : nullptr);
}

// Works on the picture itself, so that whatever is drawn next can still use the depths.
void Camera::FilterEdges() {
  SetBlock(PixelWidth(), PixelHeight());  // a hook may have rendered another camera
  const DeviceTexture rough(Graphics::TakePicture(), Graphics::Width(), Graphics::Height());
  FullScreen::Draw(rough, nullptr, Material(Shader::Find("Unlit/Edge Filter")));
}
