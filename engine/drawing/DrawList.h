#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

class Camera;

// The camera's values for shaders, in the layout that they declare.
struct CameraBlock {
  Mat4 view = Mat4(1), projection = Mat4(1), viewProjection = Mat4(1);
  Vec4 position, screen, time;
};

// The light on a layer, as shaders read it.
struct LightBlock {
  static constexpr int32_t Points = 4;
  Vec4 ambientSky, ambientGround;
  Vec4 sunDirection, sunColor, rimColor;
  Vec4 fogColor, fogRange;
  std::array<Vec4, Points> pointPosition{}, pointColor{};

  bool operator==(const LightBlock&) const = default;
};

// The place of something that is drawn among widgets: in a queue beside theirs, unless its material names one
// of them, and within the part of the picture that they are clipped to, in pixels.
struct ScreenPlace {
  std::optional<int32_t> queue;
  std::optional<Rect> window;
};

// One part of a mesh, to be drawn once.
struct DrawCall {
  const Mesh* mesh = nullptr;
  int32_t part = 0;
  const Material* material = nullptr;
  const Properties* block = nullptr;  // may be null
  Mat4 place = Mat4(1);
  std::span<const Vec4> bones;  // three rows for each
  int32_t layer = 0;
  bool ignoresDepth = false;  // drawn over everything that is already there
  bool marksStencil = false;
  ScreenPlace onScreen;
  float distance = 0;  // from the camera; for sorting
};

// What one camera is about to draw.
class DrawList {
 public:
  void Add(const DrawCall& call) { _calls.push_back(call); }
  size_t Size() const { return _calls.size(); }
  size_t Triangles() const;
  void Place(size_t first, const ScreenPlace& place);  // for all calls from `first` on
  void MarkStencil();                                  // solid things write the "_Stencil" of their materials
  void Clear() { _calls.clear(); }
  void MoveTo(DrawList& other, const std::function<bool(const DrawCall&)>& goes);  // before it is sorted

  // Sorts solid things (queue below 2500) by queue, then from small to large, so that the ground is not
  // painted where something covers it, then by material. The others are sorted by queue, then from back to
  // front, then in the order in which they were added.
  void Sort();
  // Draws everything. A replacement is used in place of every shader. With a tag, this draws only things
  // whose shader has the same value of it. `afterFigures` is called after the last figure among the widgets.
  void Run(const Mat4& worldToView, const std::function<LightBlock(int32_t layer)>& lights,
           const Ref<Shader>& replacement = nullptr, const std::string& tag = "",
           const std::function<void()>& afterFigures = nullptr) const;

  static constexpr int32_t FirstSorted = 2500;
  static constexpr int32_t Unplaced = 3000;  // up to here, a queue does not set a place among widgets

 private:
  struct Key {
    uint64_t order;
    uint32_t call;
    auto operator<=>(const Key&) const = default;
  };
  size_t CountEqual(size_t first) const;

  std::vector<DrawCall> _calls;
  std::vector<Key> _order;
};

// Something that cameras can draw. They ask it for its draw calls every time, so it appears where it is now.
class Drawable {
 public:
  Drawable() = default;
  Drawable(const Drawable&) = delete;
  virtual ~Drawable() { SetShown(false); }
  void SetShown(bool shown);
  bool Shown() const { return _place >= 0; }

  virtual void Collect(const Camera& camera, DrawList& list) = 0;

  // Asks all of them, in the order in which they were shown. Meanwhile, some may be added or removed.
  static void CollectAll(const Camera& camera, DrawList& list);

 private:
  static void CloseHoles();

  int32_t _place = -1;  // in the list of all
};
