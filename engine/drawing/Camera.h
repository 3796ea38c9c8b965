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

// What a component beside a camera may take part in.
class CameraHooks {
 public:
  virtual ~CameraHooks() = default;
  virtual void OnBeforeCamera(Camera&) {}
  virtual void OnAfterCamera(Camera&) {}
};

// Changes a camera's finished picture. Those beside a camera run in their order, each on what the one before
// it made.
class ImageEffect {
 public:
  // `scene` is what the camera drew. It has the depths and the stencil if some effect reads them.
  struct Pictures {
    const RenderTexture &source, &target, &scene;
  };

  virtual ~ImageEffect() = default;
  virtual bool ChangesImage() const { return true; }  // else it is passed over, at no cost
  // Where something solid stands, the stencil then has the "_Stencil" of its material.
  virtual bool ReadsStencil() const { return false; }
  virtual void OnImage(const Pictures& pictures) = 0;  // fills the whole target
};

// Looks along its object's forward axis and draws what it sees, in each frame while it is on, or by hand.
// Poses and places are taken as they are at that moment.
class Camera final : public Component {
 public:
  static void Describe(Type<Camera>& type);

  float fieldOfView = 60;  // degrees from bottom to top
  float nearPlane = 0.3f, farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;  // half the height that it sees
  float aspect = 0;            // width through height; 0 takes the target's
  float depth = 0;             // cameras draw in this order
  LayerMask cullingMask;
  LayerMask eventMask;  // what touches through this camera can meet
  CameraClear clear = CameraClear::Sky;
  Color background{0.19f, 0.3f, 0.47f, 1};
  Rect area{0, 0, 1, 1};  // the part of the target that it draws on
  Ref<RenderTexture> target;
  bool seesShadowCastersOnly = false;
  std::shared_ptr<StillPicture> still;  // spares it drawing again what has not moved

  static Ref<Camera> Main();          // the first one tagged "MainCamera" that is on
  static std::vector<Camera*> All();  // that are on, in their order
  static Camera* Current();           // the one that is drawing, in hooks; else null

  // Draws now, also when it is off or stands under an object that is.
  void Render();
  // The same with another shader: for everything, or with a tag only where the shaders' values of it are
  // equal.
  void RenderWith(const Ref<Shader>& replacement, const std::string& tag = "");
  // These renderers and nothing else, with one shader; for them it does not count as being seen.
  void RenderOnly(const std::vector<Ref<Renderer>>& renderers, const Ref<Shader>& replacement);
  void SetReplacement(Ref<Shader> shader, std::string tag = "");  // stays; null ends it
  void CopySettings(const Camera& other);

  Mat4 WorldToCamera() const;  // looks along -z
  Mat4 Projection() const;
  // Stays as it is, whatever the fields say, until it is reset.
  void SetProjection(const Mat4& projection) { _projection = projection; }
  void ResetProjection() { _projection.reset(); }

  int32_t PixelWidth() const;  // of the part that it draws on
  int32_t PixelHeight() const;
  float Aspect() const;

  // Pixels and parts (0 to 1) count from the bottom left; z is how far in front of the camera.
  Vec3 WorldToViewport(Vec3 world) const;
  Vec3 ViewportToWorld(Vec3 viewport) const;
  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Vec3 ScreenToViewport(Vec3 screen) const;
  Ray ScreenToRay(Vec2 screen) const;  // from the near plane
  Ray ViewportToRay(Vec2 viewport) const;

  bool Sees(int32_t layer) const { return cullingMask.Has(layer); }
  bool Sees(const Bounds& bounds) const;                              // while it draws
  bool LooksAside() const { return seesShadowCastersOnly || _only; }  // while it draws: not for the eye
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

  // While it draws.
  const std::vector<Ref<Renderer>>* _only = nullptr;
  bool _marksStencil = false;
  bool _isStretched = false;  // afterwards, from a target of fewer pixels
  Frustum _frustum;
  Vec3 _eye = Vec3(0), _forward = Vec3(0, 0, 1);
};
