#pragma once

#include "engine/drawing/Frustum.h"
#include "engine/objects/LayerMask.h"
#include "engine/objects/Object.h"

JSON_ENUM(CameraClear, Sky, Color, Depth, Nothing);

class Camera;
class DrawList;
class Renderer;
class RenderTexture;
class Shader;
class StillPicture;
struct LightBlock;

// Callbacks for the components beside a camera, that is, on the same object.
class CameraHooks {
 public:
  virtual ~CameraHooks() = default;
  virtual void OnBeforeCamera(Camera&) {}
  virtual void OnAfterCamera(Camera&) {}
};

// Changes a camera's finished picture. The effects beside a camera run in order, each on the result of the
// one before.
class ImageEffect {
 public:
  // `scene` is what the camera drew. It has the depths and the stencil if some effect reads them.
  struct Pictures {
    const RenderTexture &source, &target, &scene;
  };

  virtual ~ImageEffect() = default;
  virtual bool ChangesImage() const { return true; }  // if not, it is skipped at no cost
  // If true, the stencil contains the "_Stencil" of the material wherever something solid was drawn.
  virtual bool ReadsStencil() const { return false; }
  virtual void OnImage(const Pictures& pictures) = 0;  // fills the whole target
};

// Looks along its object's forward axis and draws what it sees: in each frame while it is on, or when Render
// is called. It uses the poses and places of that moment.
class Camera final : public Component {
 public:
  static void Describe(Type<Camera>& type);

  float fieldOfView = 60;  // degrees from bottom to top
  float nearPlane = 0.3f, farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;  // half the height that it sees
  float aspect = 0;            // width divided by height; 0 for the target's
  float depth = 0;             // cameras draw in this order
  LayerMask cullingMask;
  LayerMask eventMask;  // the layers that touches through this camera can hit
  CameraClear clear = CameraClear::Sky;
  Color background{0.19f, 0.3f, 0.47f, 1};
  Rect area{0, 0, 1, 1};  // the part of the target that it draws on
  Ref<RenderTexture> target;
  bool seesShadowCastersOnly = false;
  std::shared_ptr<StillPicture> still;  // saves drawing again what has not moved

  static Ref<Camera> Main();          // the first one tagged "MainCamera" that is on
  static std::vector<Camera*> All();  // that are on, in their order
  static Camera* Current();           // the one that is drawing, in hooks; else null

  // Draws now, even if the camera or an object above it is switched off.
  void Render();
  // The same with another shader. With a tag, it draws only things whose shader has the same value of it.
  void RenderWith(const Ref<Shader>& replacement, const std::string& tag = "");
  // Draws only these renderers, with one shader. They do not count as seen because of this.
  void RenderOnly(const std::vector<Ref<Renderer>>& renderers, const Ref<Shader>& replacement);
  void SetReplacement(Ref<Shader> shader, std::string tag = "");  // until it is set to null
  void CopySettings(const Camera& other);

  Mat4 WorldToCamera() const;  // looks along -z
  Mat4 Projection() const;
  // Overrides the fields until it is reset.
  void SetProjection(const Mat4& projection) { _projection = projection; }
  void ResetProjection() { _projection.reset(); }

  int32_t PixelWidth() const;  // of the part that it draws on
  int32_t PixelHeight() const;
  float Aspect() const;

  // Pixels and viewport points (0 to 1) start at the bottom left. z is the distance in front of the camera.
  Vec3 WorldToViewport(Vec3 world) const;
  Vec3 ViewportToWorld(Vec3 viewport) const;
  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Vec3 ScreenToViewport(Vec3 screen) const;
  Ray ScreenToRay(Vec2 screen) const;  // from the near plane
  Ray ViewportToRay(Vec2 viewport) const;

  bool Sees(int32_t layer) const { return cullingMask.Has(layer); }
  bool Sees(const Bounds& bounds) const;                              // while it draws
  bool LooksAside() const { return seesShadowCastersOnly || _only; }  // while it draws: not to be shown
  float DistanceTo(Vec3 world) const;                                 // along its view

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  static void DrawAll();
  std::vector<ImageEffect*> Effects() const;
  void SetTarget(uint32_t into) const;
  bool ShowsWorld() const;
  StillPicture* Still(const Ref<Shader>& replacement);
  void DrawScene(const Ref<Shader>& replacement, const std::string& tag);
  void Apply(const std::vector<ImageEffect*>& effects);
  void Collect(DrawList& list, bool withSky);
  using Lights = std::function<LightBlock(int32_t layer)>;
  void Run(DrawList& list, const Lights& lights, const Ref<Shader>& replacement, const std::string& tag);
  void FilterEdges();
  void SetBlock(int32_t width, int32_t height);

  std::optional<Mat4> _projection;
  Ref<Shader> _replacement;
  std::string _replacementTag;

  // Only set while it draws.
  const std::vector<Ref<Renderer>>* _only = nullptr;
  bool _marksStencil = false;
  bool _isStretched = false;  // it draws on a smaller target, which is stretched afterwards
  Frustum _frustum;
  Vec3 _eye = Vec3(0), _forward = Vec3(0, 0, 1);
};
